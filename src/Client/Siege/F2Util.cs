using System.Text;

public static partial class F2Util
{
    public static string Bytes2String(byte[] arr) => Encoding.UTF8.GetString(arr);
}
