/// <summary>What ships inside the program: the first scene, the empty ones, and texts that are read without bundles.</summary>
public static class BuiltinFiles
{
    public const string FirstScene = "first";

    /// <summary>Returns the window's icon, a PNG file.</summary>
    public static byte[] ReadIcon()
    {
        using var file = typeof(BuiltinFiles).Assembly.GetManifestResourceStream("builtin/icon.png")!;
        var bytes = new byte[file.Length];
        file.ReadExactly(bytes);
        return bytes;
    }

    /// <summary>Starts the client in an open window, or tells the player that it cannot keep its files.</summary>
    public static void Start()
    {
        if (Folders.FindFault("log", "combatlog", "headIcon", "prefs.json*", InitConfig.ResPath) is { } fault)
        {
            GameWindow.EndWithMessage("启动失败：无法使用数据文件夹\n" + fault);
            return;
        }
        Assets.AddBuiltIn(typeof(BuiltinFiles).Assembly, "builtin/");
        Scenes.LoadAsync(FirstScene);
    }
}
