/// <summary>
/// Ties an object outside a panel to one of the panel's elements: the object is hidden while the panel is covered, and removed with the
/// element.
/// </summary>
[LuaVisible("ElementFollower")]
public abstract class ElementFollower : Component
{
    [Authored]
    public Transform? target;

    /// <summary>The offset from the target, in the target's space; inside a model picture, in the picture's pixels.</summary>
    [Authored]
    public Vector3 offset;

    /// <summary>The camera of the model picture that shows the object, if it stands in one.</summary>
    [Authored]
    public Camera? dest;

    /// <summary>The element that shows the model picture.</summary>
    [Authored]
    public RectTransform? targetImg;

    /// <summary>The distance in front of <see cref="dest"/>.</summary>
    [Authored]
    public float depth = 11;

    [LuaHidden]
    public IEffectContainer? parent;

    FollowedElement? followed;

    public void Show() => GameObject.SetActive(true);

    public void Hide() => GameObject.SetActive(false);

    public void Pause()
    {
        foreach (var particles in GetComponentsInChildren<ParticleSystem>())
            particles.Pause(withChildren: false);
    }

    public void Continue()
    {
        foreach (var particles in GetComponentsInChildren<ParticleSystem>())
            particles.Play(withChildren: false);
    }

    [Callable]
    public void OnRemove() => parent?.RemoveByInstanceId(GameObject.InstanceId);

    /// <summary>Destroys the follower at once: the pool may hand the object to somebody else within this frame.</summary>
    [Callable]
    public void OnDespawn() => DestroyImmediate(this);

    /// <summary>Returns the component through which the element notifies its followers, adding it when missing.</summary>
    private protected abstract FollowedElement FollowedOn(GameObject element);

    protected override void OnStart()
    {
        if (target == null)
            return;
        followed = FollowedOn(target.GameObject);
        followed.AddParent(this);
    }

    protected override void OnDestroyed() => followed?.RemoveParent(this);
}
