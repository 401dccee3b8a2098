using System.Text;

/// <summary>RC4. Every call starts the key stream afresh, as the server expects of each frame. One thread at a time.</summary>
public class RC4Crypto
{
    byte[]? box;
    readonly byte[] boxTemp = new byte[256];

    /// <summary>Sets the key; an empty text changes nothing.</summary>
    public void Init(string? pass)
    {
        if (!string.IsNullOrEmpty(pass))
            box = GetKey(Encoding.UTF8.GetBytes(pass), 256);
    }

    public bool CanEncrypt() => box != null;

    /// <summary>Enciphers the bytes in place; does nothing without a key.</summary>
    public void EncryptEx(byte[]? data, int start, int len)
    {
        if (data == null || this.box == null)
            return;
        byte[] box = boxTemp;
        this.box.CopyTo(box, 0);
        byte i = 0;
        byte j = 0;
        foreach (ref byte b in data.AsSpan(start, len))
        {
            byte x = box[++i];
            byte y = box[j += x];
            box[i] = y;
            box[j] = x;
            b ^= box[(byte)(x + y)];
        }
    }

    public void DecryptEx(byte[]? data, int start, int len) => EncryptEx(data, start, len);

    static byte[] GetKey(byte[] pass, int kLen)
    {
        var state = new byte[kLen];
        for (int i = 0; i < kLen; i++)
            state[i] = (byte)i;
        for (int i = 0, j = 0; i < kLen; i++)
        {
            j = (j + state[i] + pass[i % pass.Length]) % kLen;
            (state[i], state[j]) = (state[j], state[i]);
        }
        return state;
    }
}
