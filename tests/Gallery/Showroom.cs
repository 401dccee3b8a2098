using System.Collections;
using Engine;

namespace Gallery;

/// <summary>Shows the chosen scene, or one after another while pictures are taken.</summary>
sealed class Showroom : Component
{
    Choice choice = null!;

    public static void Open(Choice choice)
    {
        var room = new GameObject("Showroom");
        GameObject.DontDestroyOnLoad(room);
        var self = room.AddComponent<Showroom>();
        self.choice = choice;
        self.StartTask(choice.Shots != null ? self.TakePictures(choice.Shots) : self.Show(choice.Scene ?? GalleryScene.All[0].Name));
    }

    IEnumerator Show(string name)
    {
        yield return Clear();
        GalleryScene.Find(name)!.Build();
    }

    IEnumerator TakePictures(string folder)
    {
        Directory.CreateDirectory(folder);
        foreach (var scene in GalleryScene.All)
        {
            if (choice.Scene != null && choice.Scene != scene.Name) continue;
            yield return Show(scene.Name);
            yield return Wait.Seconds(scene.SettleTime);
            yield return Wait.EndOfFrame;
            File.WriteAllBytes(Path.Combine(folder, scene.Name + ".png"), ScreenEffects.CaptureWindow().EncodePng());
        }
        World.Quit();
    }

    static IEnumerator Clear()
    {
        foreach (var root in Scenes.Roots) if (root.Name != "Showroom") Destroy(root);
        yield return null;
    }
}
