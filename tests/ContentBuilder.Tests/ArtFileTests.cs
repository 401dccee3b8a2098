/*
 * Puts ready-made files (a picture, a font, a mesh, a sound and glTF models) into one bundle
 * folder, builds it and reads the results back with the client's classes. Put places the bytes in
 * that folder, and Wav makes the sound in memory. The first test also follows references between
 * bundles and ends with a run of the check, while the second expects a bad model to stop the
 * build.
 */
using System.Text;
using Engine.Tests;
using SkiaSharp;

namespace ContentBuilder.Tests;

/// <summary>Files from the tools of artists and musicians go into a bundle as they are.</summary>
public sealed class ArtFileTests : ContentTest
{
    const string Folder = "res/art.vaskel/";

    [Fact]
    public void Finished_files_become_the_assets_that_the_client_reads()
    {
        using var picture = new SKBitmap(6, 4);
        // The template below asks for "old leaf" and the size is read back as 6 by 4, so neither
        // capitals nor the ending of a file name belong to the asset's name.
        Put("Old leaf.PNG", Builder.Png(picture));
        Write(
            "res/tree.vaskel/tree.template.xml",
            "<template><object name='tree'><SpriteRenderer sprite='@art:old leaf'/></object></template>"
        );
        Write("font.txt", "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc");
        Put("letters.ttf", SystemFont.Read(Path.Combine(Content, "font.txt")));
        Put("point.mesh", [.. "MESH"u8, .. new byte[8]]);
        Put("click.wav", Wav(441));
        var glb = new Glb();
        // Floats returns the number by which the sampler below refers to the data. The node moves
        // from 0,0,0 to 0,1,0 between second 0 and second 2.
        int times = glb.Floats("SCALAR", 0, 2);
        int turns = glb.Floats("VEC3", 0, 0, 0, 0, 1, 0);
        var statue = new Glb();
        statue.Floats("SCALAR", 0); // a file must have data
        Put("statue.glb", statue.Write(new[] { new { name = "stone" } }, null));
        Put(
            "bird.glb",
            glb.Write(
                new[] { new { name = "wing" } },
                null,
                animations: new[]
                {
                    new
                    {
                        name = "fly",
                        samplers = new[] { new { input = times, output = turns } },
                        channels = new[] { new { sampler = 0, target = new { node = 0, path = "translation" } } },
                    },
                }
            )
        );
        // the check reports an animator whose clips cannot be found
        Write(Folder + "bird.animator.xml", "<animator motions='@:bird'><layer><state name='fly'/></layer></animator>");
        Build();

        Assert.Equal(new Vector2(6, 4), Load<GameObject>("tree", "tree").GetComponent<SpriteRenderer>()!.Sprite!.Size);
        // The sprite that the tree names lies in another bundle, so the manifest must list that
        // bundle or the client could not resolve it.
        Assert.Contains("\"deps\":[\"art.vaskel\"]", File.ReadAllText(Path.Combine(Built, "res/res")));
        Load<Font>("art", "letters");
        Load<Mesh>("art", "point");
        Load<AudioClip>("art", "click");
        Load<GameObject>("art", "statue");
        Load<GameObject>("art", "bird");
        Assert.Empty(Check.Run(Content, Built));
    }

    [Fact]
    public void A_file_that_is_no_model_is_named()
    {
        Put("statue.glb", "solid statue"u8.ToArray());
        Assert.Contains("statue.glb", Assert.IsType<SourceException>(Record.Exception(Build)?.GetBaseException()).Message);
    }

    void Put(string name, byte[] bytes) => Files.Write(Path.Combine(Content, Folder + name), bytes);

    /// <summary>Makes a sound file of silence: one channel of 16 bits, 44,100 samples a second.</summary>
    static byte[] Wav(int samples)
    {
        var file = new MemoryStream();
        var w = new BinaryWriter(file, Encoding.ASCII);
        w.Write("RIFF"u8);
        // A RIFF size counts the bytes after this field: 36 of headers and two for a sample, so
        // 441 samples give 36 + 882 = 918.
        w.Write(36 + samples * 2);
        w.Write("WAVEfmt "u8);
        w.Write(16);
        w.Write((short)1);
        w.Write((short)1);
        w.Write(44_100);
        w.Write(88_200);
        w.Write((short)2);
        w.Write((short)16);
        w.Write("data"u8);
        w.Write(samples * 2);
        w.Write(new byte[samples * 2]);
        return file.ToArray();
    }
}
