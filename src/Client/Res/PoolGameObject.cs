/// <summary>Ties a copy to the pool that made it.</summary>
[LuaHandle]
public partial class PoolGameObject : Component
{
    public IObjectPool? rootPool;

    /// <summary>When the copy was last given back.</summary>
    public float idleTm;

    /// <summary>Whether the copy is parked in its pool.</summary>
    public bool disposed;
    public int origLayer;

    /// <summary>How often the copy was handed out.</summary>
    public int uses;

    /// <summary>The component that asked for the copy. What it has made of the copy stays, so the pool gives the copy to nobody else.</summary>
    internal Component? user;

    /// <summary>
    /// Whether the copy is a fixed part of the object around it, whose script was bound to this very copy. Such a part goes along when that
    /// object is given back.
    /// </summary>
    internal bool isPart;

    /// <summary>Gives the copy back to its pool; one without a pool is destroyed.</summary>
    [Callable]
    public void Dispose()
    {
        if (disposed)
            return;
        if (rootPool != null)
            rootPool.Despawn(this);
        else
            Destroy(GameObject);
    }

    [Callable]
    public void DoDispose() => Dispose();

    /// <summary>Gives this copy back when an object that holds it is given back.</summary>
    [Callable]
    public void OnDespawn()
    {
        if (!isPart)
            Dispose();
    }

    /// <summary>
    /// Notes where the template has an element, since the template may be moved or destroyed while its copies live on. The pool asks for it: a
    /// hidden copy is not told of its creation yet.
    /// </summary>
    internal void NotePlace()
    {
        if (GameObject.Rect is { } rect)
            place = new Place(rect);
    }

    /// <summary>Puts an element back where its template has it, at the template's size.</summary>
    internal void RestorePlace()
    {
        if (place is { } noted && GameObject.Rect is { } rect)
            noted.ApplyTo(rect);
    }

    protected override void OnCreated() => origLayer = GameObject.Layer;

    protected override void OnDestroyed() => rootPool?.OnDestroy(GameObject);

    Place? place;

    readonly struct Place(RectTransform of)
    {
        readonly Vector2 anchorMin = of.AnchorMin;
        readonly Vector2 anchorMax = of.AnchorMax;
        readonly Vector2 pivot = of.Pivot;
        readonly Vector2 size = of.SizeDelta;
        readonly Vector3 position = of.AnchoredPosition3D;
        readonly Quaternion rotation = of.LocalRotation;
        readonly Vector3 scale = of.LocalScale;

        public void ApplyTo(RectTransform rect)
        {
            rect.AnchorMin = anchorMin;
            rect.AnchorMax = anchorMax;
            rect.Pivot = pivot;
            rect.SizeDelta = size;
            rect.AnchoredPosition3D = position;
            rect.LocalRotation = rotation;
            rect.LocalScale = scale;
        }
    }
}
