/*
 * Finds where a ray enters an axis-aligned box by cutting it with three pairs of parallel planes
 * and keeping the stretch that lies between all of them.
 */
namespace Engine;

public sealed class BoxCollider : Collider
{
    [Authored]
    public Vector3 Center { get; set; }

    [Authored]
    public Vector3 Size { get; set; } = Vector3.One;

    internal override float Cast(Ray ray)
    {
        var half = Vector3.Abs(Size) / 2;
        var from = ray.Origin - Center;
        float enter = float.NegativeInfinity;
        float leave = float.PositiveInfinity;
        for (int axis = 0; axis < 3; axis++)
        {
            if (ray.Direction[axis] == 0)
            {
                if (MathF.Abs(from[axis]) > half[axis])
                    return -1;
                continue;
            }
            float a = (-half[axis] - from[axis]) / ray.Direction[axis];
            float b = (half[axis] - from[axis]) / ray.Direction[axis];
            // With half 0.5, from -3 and direction 2, a is 1.25 and b is 1.75: the ray is between
            // these faces from 1.25 to 1.75.
            enter = MathF.Max(enter, MathF.Min(a, b));
            leave = MathF.Min(leave, MathF.Max(a, b));
        }
        // A start inside the box, or a box behind the ray, leaves enter negative, which reads as a
        // miss.
        return enter <= leave ? enter : -1;
    }
}
