using System.Text.Json;

namespace Engine;

/// <summary>The list of all bundles of a root, with direct dependencies in order. The only asset of the root's own bundle.</summary>
public sealed class BundleManifest : EngineObject
{
    readonly Dictionary<string, (string Hash, string[] Dependencies)> bundles = [];

    internal BundleManifest() { }

    /// <summary>
    /// Parses a manifest. Throws <see cref="JsonException"/> or a similar exception when the bytes are no list of bundles.
    /// </summary>
    internal static BundleManifest Read(byte[] json)
    {
        var made = new BundleManifest();
        using var document = JsonDocument.Parse(json);
        foreach (var bundle in document.RootElement.GetProperty("bundles").EnumerateObject())
            made.bundles[bundle.Name.ToLowerInvariant()] = (
                bundle.Value.GetProperty("hash").GetString() ?? "",
                [.. bundle.Value.GetProperty("deps").EnumerateArray().Select(d => d.GetString() ?? "")]
            );
        return made;
    }

    public IReadOnlyCollection<string> Bundles => bundles.Keys;

    /// <summary>Returns the direct dependencies of a bundle; empty for an unknown bundle.</summary>
    public string[] DependenciesOf(string bundle) => bundles.TryGetValue(bundle.ToLowerInvariant(), out var b) ? b.Dependencies : [];

    /// <summary>Returns the hash of a bundle; "" for an unknown bundle.</summary>
    public string HashOf(string bundle) => bundles.TryGetValue(bundle.ToLowerInvariant(), out var b) ? b.Hash : "";
}
