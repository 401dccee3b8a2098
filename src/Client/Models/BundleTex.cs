using kq.pool;

namespace kq.anim;

/// <summary>
/// A reference-counted texture with its description and its alpha texture, all of which belong to their bundle. Nothing here uses it;
/// <see cref="kq.res.AssetLoader2"/> loads textures.
/// </summary>
public class BundleTex : BaseRefObject
{
    public Texture? tex;
    public TextAsset? text;
    public Texture? alphaTex;

    public override void Dispose() { }
}
