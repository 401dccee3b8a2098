/*
 * Prepares enough of the client for a scene to use its cameras and dialogs, then hands over to the
 * subclass. Build starts Open as a coroutine; Open loads the first scene, sets up the services,
 * waits for the manifests and then runs Play. In Play, subclasses call Take for each state and
 * ShowFilm at the end, which lays the collected pictures out as a grid.
 */
using System.Collections;
using System.Numerics;
using Engine;
using kq.res;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

/// <summary>
/// A scene among the game's own cameras and roots, with the sample content. The game itself does not start. What takes a while is shown
/// as a row of pictures.
/// </summary>
abstract class ClientScene : GalleryScene
{
    /// <summary>
    /// Static, so the built-in files are registered once even if several client scenes run in the
    /// same process.
    /// </summary>
    static bool known;
    readonly List<(string Caption, Texture2D Picture)> film = [];

    public sealed override void Build() => new GameObject("Steps").AddComponent<Steps>().StartTask(Open());

    protected abstract IEnumerator Play();

    /// <summary>Takes a picture of the screen for the row of pictures.</summary>
    protected IEnumerator Take(string caption)
    {
        // Waits until the frame is drawn, so the capture holds the finished picture.
        yield return Wait.EndOfFrame;
        film.Add((caption, ScreenEffects.CaptureScreen()));
    }

    protected void ShowFilm(int columns)
    {
        var canvas = GameObject.NewElement("Film");
        canvas.AddComponent<Canvas>().ReferenceHeight = 640;
        canvas.GetComponent<Canvas>()!.SortingOrder = 5000;
        Canvas.UpdateAll();
        Box(canvas.Transform, "Back", 0, 0, 1400, 640, Ink);
        // Rounds up: 6 pictures in 2 columns give 3 rows, and 5 pictures do as well.
        int rows = (film.Count + columns - 1) / columns;
        float width = canvas.Rect!.Size.X / columns;
        // Keeps 34 units above each picture for its caption and fits a 16:9 picture below. Three
        // rows give cells 213.3 high at most, and so pictures about 319 wide, centred in their
        // column.
        float height = Math.Min(640f / rows, width * 9 / 16 + 34);
        float shown = (height - 34) * 16 / 9;
        for (int i = 0; i < film.Count; i++)
        {
            float x = i % columns * width + (width - shown) / 2;
            float y = i / columns * height;
            Element(canvas.Transform, film[i].Caption, x + 4, y + 30, shown - 8, height - 34).GameObject.AddComponent<RawImage>().Texture =
                film[i].Picture;
            Label(canvas.Transform, film[i].Caption, x + 8, y + 2, shown - 16, 28, 16, Paper);
        }
        film.Clear();
    }

    IEnumerator Open()
    {
        if (!known)
            Assets.AddBuiltIn(typeof(BuiltinFiles).Assembly, "builtin/");
        known = true;
        SQLiteWrapper.SQLiteBase.sqliteInterface ??= new SqliteInterface();
        AssetLoader2.debugRes = true;
        LoggerHelper.CurrentLogLevels = ClientErrorWatch.Failures;
        var first = Scenes.LoadAsync(BuiltinFiles.FirstScene, true);
        first.Completed += () => EngineObject.DestroyImmediate(GameObject.Find("/Loader")); // the loader would start the game
        yield return first;
        int lists = 0;
        ClientState.Reset();
        UpwardCalls.Connect();
        // The listener must be there before AssetLoader2 is added, or a manifest message could
        // pass uncounted and the wait for two would not end.
        Messenger.AddListener<string>(AssetLoader2.LOAD_MANIFEST_READY, _ => lists++);
        var root = new GameObject("gameroot");
        root.AddComponent<AssetLoader2>();
        root.AddComponent<Timer2Runner>();
        root.AddComponent<UIAnimateManager>();
        yield return Wait.Until(() => lists == 2);
        // Comes after the manifests, so what restarts here can already count on them.
        foreach (var listener in Scenes.Roots)
            listener.BroadcastMessage("OnRestart");
        yield return Play();
    }

    /// <summary>
    /// An empty component that gives the coroutine an object to run on.
    /// </summary>
    sealed class Steps : Component;
}
