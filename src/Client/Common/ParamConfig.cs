/// <summary>The login parameters.</summary>
public class ParamConfig
{
    public bool ready;
    public string uid = "331";
    public string biUid = "";
    public string password = BuildSettings.LoginPassword;
    public string zone = "1";
    public string server = "";
    public int port = 8000;
    public string mainPath = "";
    public string? qurl;

    /// <summary>Whether a connection sends the forward header before its first command.</summary>
    public bool sendpxr = true;
    public string serverid = "0";
    public string pf = "vatro";
    public string origPf = "vatro";
    public bool isUnion;
    public bool task;
    public string? dataBase;
    public bool bt;

    /// <summary>Reads "server", "port" and "zone" from lines of the form key = value; later lines win.</summary>
    public void ReadServerCfg(string text)
    {
        foreach (string line in text.Split('\n'))
        {
            string[] parts = line.Trim().Split('=');
            if (parts.Length < 2)
                continue;
            string value = parts[1].Trim();
            switch (parts[0].Trim())
            {
                case "server":
                    server = value;
                    break;
                case "port":
                    port = int.TryParse(value, out int number) ? number : 0;
                    break;
                case "zone":
                    zone = value;
                    break;
            }
        }
    }
}
