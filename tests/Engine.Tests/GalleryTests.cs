using Gallery;

namespace Engine.Tests;

/// <summary>Plays the gallery's scenes, which are made to be looked at, without a viewer.</summary>
public class GalleryTests : PictureTest
{
    /// <summary>The names of the scenes to play. The client's scenes are left out: they need built content.</summary>
    public static IEnumerable<TheoryDataRow<string>> Names =>
        GalleryScene.All.Where(s => s is not Gallery.Shown.ClientScene).Select(s => new TheoryDataRow<string>(s.Name));

    [Theory, MemberData(nameof(Names))]
    public void Every_scene_plays_without_an_error_and_shows_something(string name)
    {
        Assets.AddBuiltIn(typeof(GalleryScene).Assembly, "Gallery/");
        var scene = GalleryScene.Find(name)!;
        ExpectError(scene.Errors);
        scene.Build();
        for (int i = 0; i < 12; i++)
            World.Step(0.1f);
        var picture = Draw().Texture;
        Assert.Equal(name == "damage" ? 4 : 0, Errors.Count);
        var colors = new HashSet<Color>();
        for (int i = 0; i < 2000; i++)
            colors.Add(picture.GetPixel(i * 37 % picture.Width, i * 17 % picture.Height));
        Assert.True(colors.Count > 3, $"only {colors.Count} colours");
    }
}
