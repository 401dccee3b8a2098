/// <summary>A command that carries a <see cref="ByteArray"/>. Nothing here uses it; raw bodies travel as <see cref="ByteCmd"/>.</summary>
public class ByteArrayCmd : stNullUserCmd
{
    public ByteArray? data;
}
