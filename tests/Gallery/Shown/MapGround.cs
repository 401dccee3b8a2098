/*
 * Draws the town's ground from its map file, takes a far and a near picture, then does the same
 * for the fort with one more layer, and shows the four as a film.
 */
using System.Collections;
using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class MapGround : MapScene
{
    public override string Name => "ground";
    public override string Shows => "the ground of town and fort from their map files, far and near";
    public override float SettleTime => 1.5f;

    protected override IEnumerator Play()
    {
        yield return null;
        var camera = NewCamera();
        var town = Draw("yanhui", "ground", "di", "deco");
        Look(camera, Middle, 9);
        yield return Take("yanhui");
        Look(camera, new Vector2(0.3f, -2.9f), 2.3f);
        yield return Take("yanhui, near");
        // Both maps are looked at around the same middle, so the town must go before the fort is
        // drawn.
        EngineObject.Destroy(town);
        Draw("heishi", "ground", "di", "random1", "deco");
        Look(camera, Middle, 9);
        yield return Take("heishi, with all landing ground and the limit of skills");
        Look(camera, new Vector2(-8.1f, -6.7f), 3.1f);
        yield return Take("heishi, near");
        ShowFilm(2);
    }
}
