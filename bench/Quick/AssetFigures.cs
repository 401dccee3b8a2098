/*
 * Measures two steps of opening a panel: opening a bundle file and reading a template from bytes.
 * Each figure makes its input once, outside the timed loop, from text generated for the same
 * number of entries. The bundle is a real zip file in the temporary folder, which the figure
 * deletes after its measurement.
 */
using System.IO.Compression;
using System.Text;
using Engine;

namespace Bench.Quick;

/// <summary>What opening a panel costs the main thread: its bundle, and its tree of elements.</summary>
internal static class AssetFigures
{
    private const int Elements = 100;
    /// <summary>
    /// Milliseconds, ten times the default of Figure.Nanoseconds.
    /// </summary>
    private const int WarmUp = 2500;

    public static readonly Figure[] All =
    [
        new(
            "open a bundle of 100 assets",
            500,
            "µs",
            () =>
            {
                string file = Write();
                // Nanoseconds per pass, divided by 1000 to match the unit µs. A pass includes the
                // unloading.
                Reading time =
                    Figure.Nanoseconds(
                        n =>
                        {
                            for (int i = 0; i < n; i++)
                                Bundle.Open(file)!.Unload();
                        },
                        WarmUp
                    ) / 1000;
                File.Delete(file);
                return time;
            }
        ),
        new(
            "read a template of 100 elements",
            600,
            "µs",
            () =>
            {
                byte[] xml = Template();
                return Figure.Nanoseconds(
                        n =>
                        {
                            for (int i = 0; i < n; i++)
                                Templates.Read("panel", xml);
                        },
                        WarmUp
                    ) / 1000;
            }
        ),
    ];

    private static byte[] Template()
    {
        // Rows lie 30 units apart under one root, so row 2 gets the rect "tl 10,-60 300x28", and
        // each button targets its own row by id.
        var xml = new StringBuilder("<template><object name=\"Panel\" id=\"root\" rect=\"fill 0,0,0,0\">\n");
        for (int i = 0; i < Elements; i++)
            xml.Append(
                $"<object name=\"Row{i}\" id=\"r{i}\" rect=\"tl 10,{-i * 30} 300x28\"><Image color=\"#f3e6c8\" raycastTarget=\"true\"/><Button targetGraphic=\"#r{i}\"/></object>\n"
            );
        return Encoding.UTF8.GetBytes(xml.Append("</object></template>").ToString());
    }

    private static string Write()
    {
        // The process id keeps bench processes that run side by side from sharing a file.
        // ZipFile.Open in Create mode throws when the file already exists.
        string file = Path.Combine(Path.GetTempPath(), $"bench-{Environment.ProcessId}.vaskel");
        using ZipArchive zip = ZipFile.Open(file, ZipArchiveMode.Create);
        // All sprites name the same page, 0.png, and a comma goes before each entry but the first.
        var list = new StringBuilder("{\"format\":1,\"name\":\"panel.vaskel\",\"deps\":[],\"assets\":[");
        for (int i = 0; i < Elements; i++)
            list.Append(
                $"{(i > 0 ? "," : "")}{{\"name\":\"s{i}\",\"kind\":\"sprite\",\"file\":\"0.png\",\"rect\":[{i},0,8,8],\"offset\":[0.5,1],\"size\":[9,10],\"pivot\":[0.5,0.5],\"border\":[2,2,2,2],\"ppu\":200}}"
            );
        // An archive in Create mode allows one open entry at a time, so the writer must be closed
        // before the page is created.
        using (var writer = new StreamWriter(zip.CreateEntry("bundle.json").Open()))
            writer.Write(list.Append("]}"));
        using (Stream page = zip.CreateEntry("0.png").Open())
            page.Write(Texture2D.White.EncodePng());
        // The archive is disposed on return, which writes the zip's directory; only then can the
        // caller open the file.
        return file;
    }
}
