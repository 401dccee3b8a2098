/*
 * Covers the two loaders that take file paths and use no version map. AssetLoader opens a bundle
 * once and hands it to all who asked, while AssetBundleManager counts its users and closes the
 * bundle with the last. Both work on bundles that MakeBundle writes into the streaming folder.
 */
using Engine;
using Xunit;

public sealed class PathLoaderTests : GameTest
{
    string MakeBundle(string name) =>
        new Engine.Tests.BundleMaker(name, []).Add("Thing", "text", "t.txt", "x"u8.ToArray()).Write(Folders.Streaming);

    [Fact]
    public void Bundles_and_files_are_loaded_by_path_once()
    {
        ExpectError(NoSuchFile, "broken callback");
        var loader = new GameObject("loader").AddComponent<AssetLoader>();
        string good = Path.GetFileName(MakeBundle("a.vaskel"));
        var got = new List<(Bundle?, object?)>();
        int bytes = 0;
        // The failing callback comes first, to show that those registered after it still run.
        loader.LoadAsset(good, (_, _) => throw new InvalidOperationException("broken callback"), false, null);
        for (int i = 0; i < 6; i++)
            loader.LoadAsset(good, (bundle, param) => got.Add((bundle, param![0])), false, [i]);
        loader.LoadAsset("missing", (_, _) => got.Add((null, "never")), false, null);
        loader.LoadBytes(FileUtilNew.AdjustWWWUrl(Folders.Streaming + "/" + good), (data, _) => bytes = data.Length, null, false);
        StepUntil(() => got.Count == 6 && bytes > 0 && Errors.Count > 0);
        // The answers are sorted before the comparison, so their order is left open.
        Assert.Equal(Enumerable.Range(0, 6).Cast<object>(), got.Select(g => g.Item2!).Order());
        Assert.Single(got.Select(g => g.Item1).Distinct());
        loader.LoadAsset(good, (bundle, _) => got.Add((bundle, null)), false, null);
        // The bundle is open by now, so the callback ran inside the call and no step is needed.
        Assert.Equal(7, got.Count);
    }

    [Fact]
    public void Counted_bundles_close_with_their_last_user()
    {
        ExpectError("Bundle ref not 1");
        string file = MakeBundle("b.vaskel");
        var manager = new AssetBundleManager();
        var first = manager.CreateAssetBundle(file);
        var second = manager.CreateAssetBundle(file);
        StepUntil(() => first.IsDone);
        var bundle = second.Bundle;
        Assert.True(bundle != null);
        manager.DestoryAssetBundle(file);
        Assert.True(bundle != null);
        // One user is left, so Clear reports the count and leaves the bundle open.
        manager.Clear(AssetBundleManager.UnloadInstances.No); // still in use
        Assert.True(bundle != null);
        manager.DestoryAssetBundle(file);
        // The variable still refers to the object; a closed bundle compares equal to null.
        Assert.True(bundle == null);
    }
}
