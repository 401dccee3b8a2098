public class ByteArrayCmd : stNullUserCmd
{
    public ByteArray? data;
}
