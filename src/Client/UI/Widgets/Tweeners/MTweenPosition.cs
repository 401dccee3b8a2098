public partial class MTweenPosition : MTweenValue<Vector3>
{
    public enum Space
    {
        /// <summary>
        /// The default, being the enum's zero value. An object without a Rect is moved by its local
        /// position instead.
        /// </summary>
        Anchor,
        Local,
        World,
    }

    [Authored]
    public Space worldSpace;

    public override Vector3 value
    {
        // Anchored positions have two axes: the setter drops Z and it reads back as 0, so (10, 20,
        // 5) becomes (10, 20, 0).
        get =>
            worldSpace switch
            {
                Space.World => Transform.Position,
                Space.Anchor when GameObject.Rect is { } rect => new(rect.AnchoredPosition, 0),
                _ => Transform.LocalPosition,
            };
        set
        {
            if (worldSpace == Space.World)
                Transform.Position = value;
            else if (worldSpace == Space.Anchor && GameObject.Rect is { } rect)
                rect.AnchoredPosition = new(value.X, value.Y);
            else
                Transform.LocalPosition = value;
        }
    }

    /// <summary>
    /// Leaves worldSpace alone, so a reused tweener still moves in the space it was last given.
    /// </summary>
    public static MTweenPosition Begin(GameObject go, float duration, Vector3 pos) => Begin<MTweenPosition>(go, duration, pos);

    public static MTweenPosition Begin(GameObject go, float duration, Vector3 pos, Space worldSpace)
    {
        var tween = Begin<MTweenPosition>(go, duration);
        // Must come before Aim, which takes the start from value, and value depends on the space.
        tween.worldSpace = worldSpace;
        tween.Aim(pos);
        return tween;
    }

    public static MTweenPosition Begin(RectTransform element, float duration, Vector3 pos, Space worldSpace) =>
        Begin(element.GameObject, duration, pos, worldSpace);

    protected override void OnUpdate(float factor, bool isFinished) => value = Vector3.Lerp(from, to, factor);
}
