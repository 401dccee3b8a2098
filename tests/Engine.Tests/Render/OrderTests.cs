/*
 * Checks which of several overlapping sprites ends up on top by drawing squares and probing shared
 * and uncovered spots.
 */
namespace Engine.Tests;

public class OrderTests : PictureTest
{
    [Fact]
    public void Sprites_lie_over_each_other_by_layer_order_and_age()
    {
        var camera = FlatCamera();
        Square(Color.Red, 0, 0, 4, order: 5);
        Square(Green, 1, 0, 4, order: 4);
        Square(Blue, -4, 0, 3);
        // Same order as the blue square, so the later one must win.
        Square(Color.White, -4, 0, 1);
        var shot = Draw();
        shot.Shows(Color.Red, camera, 1, 0);
        shot.Shows(Green, camera, 2.5f, 0);
        shot.Shows(Color.White, camera, -4, 0);
        shot.Shows(Blue, camera, -4, 1);
        shot.Shows(Color.Black, camera, 0, 4);
    }
}
