/// <summary>Curved flight paths with one control point.</summary>
public static class BezierUtils
{
    /// <summary>The path type of a smooth curve through the way points; 0 joins them with straight segments.</summary>
    const int SMOOTH = 1;

    /// <summary>Returns a point of a quadratic curve, whatever the name says.</summary>
    public static Vector3 CalculateCubicBezierPoint(float t, Vector3 p0, Vector3 p1, Vector3 p2) =>
        (1 - t) * (1 - t) * p0 + 2 * (1 - t) * t * p1 + t * t * p2;

    /// <summary>Returns so many points at equal steps of the curve's parameter: without the start, with the end.</summary>
    public static Vector3[] GetBeizerList(Vector3 startPoint, Vector3 controlPoint, Vector3 endPoint, int segmentNum)
    {
        var points = new Vector3[segmentNum];
        for (int i = 0; i < segmentNum; i++)
            points[i] = CalculateCubicBezierPoint((i + 1f) / segmentNum, startPoint, controlPoint, endPoint);
        return points;
    }

    /// <summary>Moves an object through way points. Type, mode and ease are the numbers that scripts pass.</summary>
    internal static TweenHandle Fly(
        Transform flyer,
        Vector3[] points,
        float time,
        int type,
        int mode,
        int resolution,
        int ease,
        bool local
    ) => Tween.Path(flyer, points, time, type == SMOOTH, (PathMode)mode, resolution, local).Ease(ease);
}
