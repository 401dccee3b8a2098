using kq.pool;

namespace kq.anim;

/// <summary>A texture with its description and its opacity, counted by its holders. The assets belong to their bundle.</summary>
public class BundleTex : BaseRefObject
{
    public Texture? tex;
    public TextAsset? text;
    public Texture? alphaTex;

    public override void Dispose() { }
}
