using System.Collections;
using System.Reflection;
using Engine;
using kq.res;

namespace Gallery.Shown;

/// <summary>A scene among the game's own cameras and roots, with the sample content. The game itself does not start.</summary>
abstract class ClientScene : GalleryScene
{
    static bool known;

    public override float SettleTime => 1;

    public sealed override void Build() => new GameObject("Steps").AddComponent<Steps>().StartTask(Open());

    protected abstract IEnumerator Play();

    IEnumerator Open()
    {
        if (!known) Assets.AddBuiltIn(typeof(BuiltinFiles).Assembly, "builtin/");
        known = true;
        Folders.Persistent = Path.GetFullPath(AppContext.BaseDirectory + "../../../content");
        AssetLoader2.debugRes = true;
        var first = Scenes.LoadAsync(BuiltinFiles.FirstScene, true);
        first.Completed += () => EngineObject.DestroyImmediate(GameObject.Find("/Loader"));     // it would start the game
        yield return first;
        int lists = 0;
        Messenger.AddListener<string>(AssetLoader2.LOAD_MANIFEST_READY, _ => lists++);
        new GameObject("gameroot").AddComponent<AssetLoader2>();
        yield return Wait.Until(() => lists == 2);
        yield return Play();
    }

    sealed class Steps : Component;
}
