/// <summary>The login parameters.</summary>
public class ParamConfig
{
    public bool ready;
    public string uid = "331";
    public string biUid = "";
    public string password = "";
    public string zone = "1";
    public string server = "";
    public int port = 8000;
    public string mainPath = "";
    public string? qurl;
    /// <summary>Send the gateway forward header before the first command.</summary>
    public bool sendpxr = true;
    public string serverid = "0";
    public string pf = "vatro";
    public string origPf = "vatro";
    public bool isUnion;
    public bool task;
    public string? dataBase;
    public bool bt;
}
