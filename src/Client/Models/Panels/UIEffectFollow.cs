/// <summary>
/// Keeps an effect at a panel element: directly, or in a model picture's slot at the spot that is drawn over the element.
/// </summary>
[LuaVisible("UIEffectFollow")]
public sealed class UIEffectFollow : ElementFollower
{
    /// <summary>Inside a picture, the squared distance in pixels up to which the effect stays where it is.</summary>
    const float STILL = 0.1f;

    Vector3? prevPos;
    (int? Width, int? Height) prevSize;

    /// <summary>After the rows of lists, which may change at the end of a frame.</summary>
    public override int UpdateOrder => 2;

    /// <summary>
    /// Whether all is shown that the element lies in, and no dialog covers it. Within a panel the element itself may be hidden, so that a burst of
    /// light stays where an item vanishes. A panel itself may not, nor a row that is back in its pool.
    /// </summary>
    internal bool IsPlaceShown
    {
        get
        {
            var element = target!.GameObject;
            if (FollowedOn(element).IsCovered)
                return false;
            if (element.ActiveInHierarchy)
                return true;
            bool isWhole = element.GetComponent<Canvas>() != null || element.GetComponent<PoolGameObject>() != null;
            return target.Parent?.GameObject is { ActiveInHierarchy: true } place
                && (!isWhole || place.GetComponentInParent<Canvas>() is { IsRoot: false } or { OverrideSorting: true });
        }
    }

    /// <summary>Adds a new follower to the effect, in place of any other.</summary>
    internal static UIEffectFollow Attach(GameObject effect, GameObject element, Vector3 offset, IEffectContainer container)
    {
        var follower = LuaUtil.Add<UIEffectFollow>(effect)!;
        follower.target = element.Transform;
        follower.offset = offset;
        follower.parent = container;
        return follower;
    }

    /// <summary>Moves the effect to its element now.</summary>
    internal void Follow()
    {
        if (target == null)
        {
            OnRemove();
            return;
        }
        var point = dest != null && targetImg != null ? FollowInPicture(dest, targetImg) : FollowDirectly();
        if (Input.KeyHeld(Key.D))
            LoggerHelper.Debug($"pos:{Transform.Position},target:{target.Position},t:{point},offset:{offset}");
    }

    private protected override FollowedElement FollowedOn(GameObject element) => element.GetOrAdd<UIEffectTarget>();

    protected override void OnLateUpdate() => Follow();

    Vector3 FollowDirectly() => Transform.Position = target!.TransformPoint(offset);

    /// <summary>
    /// Moves the effect to the spot that is drawn over the element. The picture's local units are the pixels of the camera's texture.
    /// </summary>
    Vector3 FollowInPicture(Camera camera, RectTransform picture)
    {
        var point = picture.InverseTransformPoint(target!.Position) - new Vector3(picture.Rect.Position, 0) + offset;
        var screen = point with { Z = depth };
        var size = (camera.Target?.Width, camera.Target?.Height);
        if (prevPos is { } last && Vector3.DistanceSquared(screen, last) <= STILL && size == prevSize)
            return point;
        Transform.Position = camera.ScreenToWorld(screen);
        prevPos = screen;
        prevSize = size;
        return point;
    }
}
