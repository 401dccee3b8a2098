/// <summary>Lets the player choose one picture file in the system's dialog.</summary>
public static class PicturePicker
{
    const string Description = "图片文件(*.jpg*.png)";
    const int Explorer = 0x80000;
    const int FileMustExist = 0x1000;
    const int PathMustExist = 0x800;
    const int KeepWorkingFolder = 0x8;

    /// <summary>Opens the dialog and calls back with the file's path. There is no callback when the player cancels.</summary>
    public static void Choose(Action<string> chosen)
    {
        if (!OperatingSystem.IsWindows())
        {
            Device.ChooseFile(Description, ["*.jpg", "*.jpeg", "*.png"], Answer);
            return;
        }
        var dialog = NewRecord();
        Answer(WindowDll.GetOpenFileName(dialog) ? dialog.file : null);

        void Answer(string? file)
        {
            if (file == null)
                return;
            Log.Info("Selected file with full path: " + file);
            chosen(file);
        }
    }

    internal static OpenFileName NewRecord() =>
        new()
        {
            filter = Description + "\0*.jpg;*.png\0\0",
            file = new string('\0', 256),
            maxFile = 256,
            fileTitle = new string('\0', 64),
            maxFileTitle = 64,
            initialDir = Environment.GetFolderPath(Environment.SpecialFolder.MyPictures),
            title = "Open Project",
            defExt = "JPG",
            flags = Explorer | FileMustExist | PathMustExist | KeepWorkingFolder,
        };
}
