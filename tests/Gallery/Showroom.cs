/*
 * Runs the gallery from one object that stays while scenes come and go. Open starts either a
 * single Show or a picture run, and the picture run calls Show for each picture too. Show clears
 * the world, waits a frame and then builds the named scene, or the list when the name is null. The
 * list's buttons and Escape start Show again, while a picture run ends by quitting the program.
 */
using System.Collections;
using System.Numerics;
using Engine;
using Gallery.Shown;

namespace Gallery;

/// <summary>Shows the chosen scene, or one after another while pictures are taken.</summary>
sealed class Showroom : Component
{
    Choice choice = null!;
    ErrorWatch watch = null!;

    public static void Open(Choice choice, ErrorWatch watch)
    {
        var room = new GameObject("Showroom");
        GameObject.DontDestroyOnLoad(room);
        var self = room.AddComponent<Showroom>();
        // Both fields must be set before StartTask, because the tasks read them.
        self.choice = choice;
        self.watch = watch;
        self.StartTask(choice.Shots != null ? self.TakePictures(choice.Shots) : self.Show(choice.Scene));
    }

    /// <summary>Escape leads back to the list.</summary>
    protected override void OnUpdate()
    {
        if (Input.KeyDown(Key.Escape))
            StartTask(Show(null));
    }

    IEnumerator Show(string? name)
    {
        // Its own root is spared, since destroying it would end the very task that is running
        // here.
        foreach (var root in Scenes.Roots)
            if (root != GameObject)
                Destroy(root);
        LightMaps.Shadows = false;
        // The new scene is built a frame later, so that the destroyed roots are gone before it
        // appears.
        yield return null;
        if (name == null)
        {
            ShowList();
            yield break;
        }
        var scene = GalleryScene.Find(name)!;
        // The errors a scene provokes on purpose are announced before Build, which may already
        // raise them.
        Array.ForEach(scene.Errors, watch.Expect);
        scene.Build();
    }

    static readonly Vector2 cell = new(530, 64);

    void ShowList()
    {
        var root = Panel.Open();
        Panel.Label(root, "Gallery    Esc leads back here", 40, 16, 800, 44, 24, Panel.Red);
        var view = Panel.Element(root, "List", 40, 70, 1090, 560);
        view.GameObject.AddComponent<RectMask>();
        // Two scenes share a row and an odd one gets its own: 7 scenes give (7 + 1) / 2 = 4 rows,
        // 256 units high.
        var content = Panel.Element(view, "Content", 0, 0, 1090, (GalleryScene.All.Length + 1) / 2 * cell.Y);
        for (int i = 0; i < GalleryScene.All.Length; i++)
        {
            // Declared inside the loop, so each button's handler keeps its own scene.
            var scene = GalleryScene.All[i];
            float x = i % 2 * cell.X;
            float y = i / 2 * cell.Y;
            Panel.Button(content, scene.Name, x, y, 150, 54).OnClick.AddListener(() => StartTask(Show(scene.Name)));
            Panel.Label(content, scene.Shows, x + 162, y, 350, 54, 18);
        }
        var scroll = view.GameObject.AddComponent<ScrollView>();
        scroll.Content = content;
        scroll.Viewport = view;
        scroll.Horizontal = false;
        scroll.ScrollSensitivity = cell.Y;
    }

    IEnumerator TakePictures(string folder)
    {
        Directory.CreateDirectory(folder);
        // The list is pictured only when no scene was chosen; with a choice, the loop below skips
        // all others.
        if (choice.Scene == null)
            yield return TakePicture(folder, "list", null, 0.2f);
        foreach (var scene in GalleryScene.All)
        {
            if (choice.Scene != null && choice.Scene != scene.Name)
                continue;
            yield return TakePicture(folder, scene.Name, scene.Name, scene.SettleTime);
        }
        World.Quit();
    }

    IEnumerator TakePicture(string folder, string file, string? scene, float settleTime)
    {
        // Waits for the whole of Show, so the settling time counts from the finished build.
        yield return Show(scene);
        yield return Wait.Seconds(settleTime);
        // The capture waits until the frame is drawn; earlier it could catch a picture that is
        // half done.
        yield return Wait.EndOfFrame;
        File.WriteAllBytes(Path.Combine(folder, file + ".png"), ScreenEffects.CaptureWindow().EncodePng());
    }
}
