/// <summary>Interface templates by path: "denglujiemian/Login" is the asset "Login" of "prefab/denglujiemian/login.vaskel".</summary>
static class TemplatePath
{
    public static string Bundle(string path) => "prefab/" + path.ToLowerInvariant() + ".vaskel";

    /// <summary>Returns what follows the last "/": the name of the asset, or of a script's class.</summary>
    public static string Last(string path) => path.LastIndexOf('/') is > 0 and var at ? path[(at + 1)..] : path;
}
