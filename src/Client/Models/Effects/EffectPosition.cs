/// <summary>The position types of the skill tables. Owner and target differ only in the bind object that the caller passes.</summary>
public static class EffectPosition
{
    /// <summary>The effect is a child of the bind object.</summary>
    public const int ON_OWNER = 1;
    public const int ON_TARGET = 3;

    /// <summary>The effect stands at the target position, turned like the bind object.</summary>
    public const int AT_POINT_LIKE_OWNER = 2;
    public const int AT_POINT_LIKE_TARGET = 4;

    /// <summary>The effect stands where the bind object is now, without following it.</summary>
    public const int AT_OWNER = 5;
    public const int AT_TARGET = 6;

    /// <summary>The effect stands at the target position, not turned. The other types do the same without a bind object.</summary>
    public const int AT_POINT = 7;

    /// <summary>Places a new container. An unknown type leaves it at the origin.</summary>
    internal static void Place(Transform container, int posType, Transform? bind, Vector3 targetPos)
    {
        if (posType is < ON_OWNER or > AT_POINT)
            return;
        if (bind == null || posType == AT_POINT)
            container.Position = targetPos;
        else if (posType is ON_OWNER or ON_TARGET)
            container.AttachTo(bind);
        else
        {
            container.Position = posType is AT_OWNER or AT_TARGET ? bind.Position : targetPos;
            container.Rotation = bind.Rotation;
        }
    }
}
