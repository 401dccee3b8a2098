public partial class MTweenScale : MTweenValue<Vector3>
{
    /// <summary>
    /// Otherwise both ends would be zero vectors, and a tweener left at its defaults would shrink
    /// the object to nothing.
    /// </summary>
    public MTweenScale() => from = to = Vector3.One;

    public override Vector3 value
    {
        get => Transform.LocalScale;
        set => Transform.LocalScale = value;
    }

    public static MTweenScale Begin(GameObject go, float duration, Vector3 scale) => Begin<MTweenScale>(go, duration, scale);

    protected override void OnUpdate(float factor, bool isFinished) => value = Vector3.Lerp(from, to, factor);
}
