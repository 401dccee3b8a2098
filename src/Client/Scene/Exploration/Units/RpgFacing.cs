using static rpg.RpgSceenController;

namespace rpg;

/// <summary>The eight facings of units on the exploration map.</summary>
static class RpgFacing
{
    const float Standstill = 0.001f;

    /// <summary>
    /// Returns a step's angle in degrees: 0 up the screen, 45 up and right; counter-clockwise -90 left, -180 down, -270 right.
    /// </summary>
    public static float AngleOf(Vector2 step)
    {
        if (Math.Abs(step.X) < Standstill && Math.Abs(step.Y) < Standstill)
            return 0;
        float fromLeft = float.RadiansToDegrees(MathF.Acos(Math.Clamp(-step.X / step.Length(), -1, 1)));
        return (step.Y > 0 ? fromLeft : -fromLeft) - 90;
    }

    /// <summary>Returns the Euler angles for a step's angle. A straight facing covers 11 degrees, a diagonal one 79.</summary>
    public static Vector3 RotationOf(float angle) =>
        MathF.Round(angle) switch
        {
            >= 85 or <= -265 => Rotation_Right,
            >= 6 => Rotation_Front_Right,
            >= -5 => Rotation_Front,
            >= -84 => Rotation_Front_Left,
            >= -95 => Rotation_Left,
            >= -174 => Rotation_Back_Left,
            >= -185 => Rotation_Back,
            _ => Rotation_Back_Right,
        };
}
