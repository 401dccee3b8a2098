/*
 * Stands eight copies of one loaded tower on an ellipse around the map's middle, each looping the
 * attack clip of its direction. Play first lets a frame pass, then sets up camera and ground
 * before it loads the tower.
 */
using System.Collections;
using System.Numerics;
using Engine;
using kq.res;

namespace Gallery.Shown;

sealed class TowerAttack : MapScene
{
    /// <summary>The number of directions. Direction 1 points up the screen, and the others follow anticlockwise.</summary>
    const int Directions = 8;
    const int LastUnmirrored = 5;

    public override string Name => "tower";
    public override string Shows => "towers that shoot outwards in all eight directions";
    public override float SettleTime => 1;

    protected override IEnumerator Play()
    {
        yield return null;
        Look(NewCamera(), Middle + new Vector2(0, 0.9f), 4.6f);
        Draw("yanhui", "ground", "di", "deco");
        var template = (GameObject)AssetLoader2.Instance!.LoadAssetSync("fight2/tower.vaskel", "tower", typeof(GameObject))!;
        for (int direction = 1; direction <= Directions; direction++)
        {
            // Direction 1 has angle 0 and sits at (0, 2.7) from the middle; direction 3 has sin =
            // 1 and sits at (-6, 0), on the left.
            var (sin, cos) = MathF.SinCos((direction - 1) * MathF.Tau / Directions);
            var tower = GameObject.Instantiate(template);
            tower.Transform.Position = new Vector3(Middle + new Vector2(-sin * 6, cos * 2.7f), 0);
            // The order runs from 190 at the top to 210 at the bottom, so it rises as towers stand
            // lower on the screen.
            tower.GetComponent<F2BindPoint>()!.SetOrders(200 - (int)(cos * 10));
            // Directions 6, 7 and 8 borrow the clips of 4, 3 and 2, flipped.
            bool mirrored = direction > LastUnmirrored;
            string clip = "attack" + (mirrored ? Directions + 2 - direction : direction);
            tower.GetComponentInChildren<F2Animation>()!.PlayByAniName(clip, loop: true, forceFlipX: mirrored ? 2 : 0);
        }
    }
}
