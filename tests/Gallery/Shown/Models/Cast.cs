/*
 * Sets up a wall of figures with one row for each of four sides and one column for each person,
 * plus a last column with a rider on a pony.
 */
using System.Collections;
using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class Cast : ModelScene
{
    public override string Name => "cast";
    public override string Shows => "every figure from four sides with its arms, and a rider";
    public override float SettleTime => 2;

    protected override IEnumerable<string> MoreModels => ["horse/pony"];

    protected override IEnumerator Show()
    {
        LookAtWall(13);
        for (int side = 0; side < 4; side++)
        {
            // The rows turn by 180, 90, 0 and -90 degrees.
            float yaw = 180 - side * 90;
            for (int person = 0; person < People.Length; person++)
                Armed(person, Cell(person, side), yaw);
            var pony = Spawn("horse/pony", Cell(People.Length, side), yaw).GetComponent<BindPoint_horse>()!;
            // Position and yaw don't matter here, as the rider is attached to the pony's point
            // next.
            var rider = Armed(0, default, 0);
            rider.Transform.AttachTo(pony.role_point!.Transform);
            rider.toqimaIdle(true);
            if (side == 3)
                pony.walk();
        }
        yield break;
    }

    /// <summary>
    /// Column 3 is the middle of seven, six people and the pony, so x runs from -8.4 to 8.4.
    /// </summary>
    static Vector3 Cell(int column, int row) => new((column - 3) * 2.8f, 3.1f - row * 3.1f, 0);
}
