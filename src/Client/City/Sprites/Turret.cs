namespace kq.city;

/// <summary>
/// How buildings of city and siege aim. There are eight directions: 1 is up the screen, 3 left, 5 down and 7 right. Five are drawn; those
/// to the right show the left ones mirrored.
/// </summary>
public static class Turret
{
    public const int NoDirection = 0;

    const int Mirrored = 2;

    /// <summary>
    /// The shortest repeat time in seconds. Soldiers count their attack cycle in whole milliseconds, and strike once when that is 0.
    /// </summary>
    const float ShortestRepeatTime = 0.001f;

    public static int DirectionTo(Vector2 from, Vector2 target)
    {
        var way = target - from;
        if (way == Vector2.Zero)
            return NoDirection;
        if (way.X == 0)
            return way.Y > 0 ? 1 : 5;
        // degrees above the horizontal, to either side
        float rise = float.RadiansToDegrees(MathF.Atan(way.Y / MathF.Abs(way.X)));
        bool isRight = way.X > 0;
        return rise switch
        {
            > 80 => 1,
            > 10 => isRight ? 8 : 2,
            > -10 => isRight ? 7 : 3,
            > -80 => isRight ? 6 : 4,
            _ => 5,
        };
    }

    /// <summary>Plays the clip of that name and direction, such as "attack3", when the animation has one.</summary>
    public static void Play(F2Animation? animation, string name, string direction, bool loop = false, bool yoyo = false, int frameRate = 0)
    {
        string drawn = direction switch
        {
            "8" => "2",
            "7" => "3",
            "6" => "4",
            _ => direction,
        };
        if (animation != null)
            animation.PlayByAniName(name + drawn, loop, yoyo, frameRate, drawn == direction ? 0 : Mirrored);
    }

    /// <summary>Schedules a building's attack method in the place of earlier orders; without a repeat time it runs once.</summary>
    public static void ScheduleAttacks(Component? building, string method, float time, float repeatTime)
    {
        if (building == null)
            return;
        building.CancelInvoke(method);
        if (repeatTime >= ShortestRepeatTime)
            building.InvokeRepeating(method, time, repeatTime);
        else
            building.Invoke(method, time);
    }

    /// <summary>
    /// Returns the world position where a shot in that direction starts; the building's own when its model has no such point.
    /// </summary>
    public static Vector3 AttackPoint(Transform building, int direction) =>
        (building.Find("points/attack/" + direction) ?? building).Position;
}
