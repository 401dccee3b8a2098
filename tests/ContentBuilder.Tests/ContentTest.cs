/*
 * Gives a test its own temporary content folder, builds it and opens the results. A derived test
 * writes sources with Write, calls Build and then reads assets with Load, in this order. World and
 * Bundle.Resolver are static, so they are reset around a test to keep one from affecting the next.
 */
namespace ContentBuilder.Tests;

/// <summary>A small content folder of its own for each test. What is built from it is read back with the client's readers.</summary>
public abstract class ContentTest : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("content-tests").FullName;
    readonly Dictionary<string, Bundle?> bundles = [];
    readonly ErrorWatch watch = new();

    protected ContentTest()
    {
        World.Reset();
        Directory.CreateDirectory(Path.Combine(Content, "parts"));
        Directory.CreateDirectory(Path.Combine(Content, "lua"));
        Write("palette.txt", "ink 000000\nred ff0000\njade 00ff00\nstone 808080\npaper ffffff");
        Write("asked.txt", "");
    }

    protected string Content => Path.Combine(folder, "content");
    protected string Built => Path.Combine(folder, "built");

    public void Dispose()
    {
        // The folder goes last, after the bundles read from it are unloaded, but before the
        // complaint is raised, so a failing test leaves no files behind.
        foreach (var bundle in bundles.Values)
            bundle?.Unload(true);
        Bundle.Resolver = null;
        World.Reset();
        watch.Dispose();
        Directory.Delete(folder, true);
        if (watch.Complaint() is { } complaint)
            Assert.Fail(complaint);
    }

    protected void AllowError(string text) => watch.Allow(text);

    protected void Write(string file, string text) => Files.Write(Path.Combine(Content, file), System.Text.Encoding.UTF8.GetBytes(text));

    protected void Build() => new Builder(Content).BuildLoose(Built);

    /// <summary>Loads an asset from a built bundle of the root "res".</summary>
    protected T Load<T>(string bundle, string asset)
        where T : EngineObject
    {
        Bundle.Resolver = (_, name) => Open(name);
        return Assert.IsType<T>(Open(bundle + ".vaskel")?.Load<T>(asset));
    }

    /// <summary>
    /// An opened bundle is kept, so loading twice gives the same objects, but a bundle loaded
    /// before a second Build stays the old one.
    /// </summary>
    Bundle? Open(string name) =>
        bundles.TryGetValue(name, out var open) ? open : bundles[name] = Bundle.Open(Path.Combine(Built, "res", name));
}
