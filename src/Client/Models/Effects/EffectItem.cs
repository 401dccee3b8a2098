using kq;

/// <summary>
/// One live effect of the <see cref="EffectManager"/>: an empty container that is placed at once, and inside it a pooled copy of the
/// effect's template, once the copy has loaded. Delay and life time both count from the copy's arrival.
/// </summary>
public class EffectItem
{
    const float GROUND_HEIGHT = 0.1f;
    const float FADE_SECONDS = 0.5f;
    const string TINT = "_TintColor";

    public readonly int handle;
    public readonly EffectConfig m_effectCfg;

    /// <summary>The effect's container, which is destroyed with the object that it is bound to.</summary>
    public readonly GameObject m_obj;
    public float m_fDelayTime;

    /// <summary>The life time in seconds; with 0 or less the effect plays until it is removed.</summary>
    public float m_fEndTm;
    public bool m_bPlay;
    public bool m_bLoadOver;
    public EffectPlayCallback? m_playCallback;
    public object?[] m_arrayParam = [];
    public EffectPlayOverCallback? m_playOverCallback;

    /// <summary>True when the effect's clock stops in a pause.</summary>
    public bool m_bTimeScaler;
    public float m_fTime;
    public EffectDelay? m_effectDelay;
    public int ownId;
    public ParticleAndAnimation? ctrl;

    /// <summary>True when the effect fades out at its removal.</summary>
    public bool alphaDispose;
    public EffectScaler? scaleUitl;

    bool onGround;
    Halt halts;

    internal EffectItem(int handle, EffectConfig cfg)
    {
        this.handle = handle;
        m_effectCfg = cfg;
        m_obj = new GameObject(cfg.id);
        m_obj.AddComponent<EffectContainer>().handle = handle;
        onGround = string.Equals(cfg.bind, "dimian", StringComparison.OrdinalIgnoreCase);
    }

    public bool paused => halts != Halt.None;

    internal bool Removed { get; private set; }

    internal bool HasEnded => m_fEndTm > 0 && m_fEndTm <= m_fTime;

    /// <summary>
    /// The pooled copy, while this effect owns it: giving back the model that the effect hangs on sends the copy to the pool too.
    /// </summary>
    GameObject? Copy => ctrl != null && ReferenceEquals(ctrl.Transform.Parent, m_obj.Transform) ? ctrl.GameObject : null;

    /// <summary>Turns the container along a direction, then applies offset, rotation and scale of the table row.</summary>
    internal void Orient(Vector3 dir)
    {
        var place = m_obj.Transform;
        if (dir != Vector3.Zero)
            place.Forward = dir;
        if (m_effectCfg.off is { Length: 3 } offset)
            place.LocalPosition += new Vector3(offset);
        if (m_effectCfg.rot is { Length: 3 } angles)
            place.LocalEulerAngles = new Vector3(angles);
        if (m_effectCfg.scale != 0)
            place.LocalScale = new Vector3(m_effectCfg.scale);
    }

    /// <summary>Leaves the effect where it is put: on a flat map the second coordinate is no height.</summary>
    internal void StayOnFlatMap() => onGround = false;

    internal void Hold(GameObject copy)
    {
        ctrl = copy.GetOrAdd<ParticleAndAnimation>();
        m_effectDelay = copy.GetComponent<EffectDelay>();
        copy.Transform.AttachTo(m_obj.Transform);
    }

    internal void Show()
    {
        m_bPlay = true;
        m_obj.SetActive(true);
        if (Copy != null)
            ctrl!.PlayOnce();
    }

    /// <summary>Keeps the effect on the ground or upright, whatever it is bound to does.</summary>
    internal void Update()
    {
        var place = m_obj.Transform;
        if (onGround)
            place.Position = place.Position with { Y = GROUND_HEIGHT };
        if (m_effectCfg.move == 1)
            place.Up = Vector3.UnitY;
    }

    /// <summary>Stops the effect for a reason, or ends that reason. The effect goes on when none is left.</summary>
    internal void Set(Halt reasons, bool on)
    {
        bool wasPaused = paused;
        halts = halts.With(reasons, on);
        if (paused != wasPaused)
            SetPaused(paused);
    }

    void SetPaused(bool pause)
    {
        if (Copy is not { } copy)
            return;
        foreach (var particles in copy.GetComponentsInChildren<ParticleSystem>())
        {
            if (pause)
                particles.Pause(withChildren: false);
            else
                particles.Play(withChildren: false);
        }
        // an animator that was hidden in the pause must run again too
        foreach (var animator in copy.GetComponentsInChildren<Animator>(includeInactive: !pause))
            animator.Speed = pause ? 0 : 1;
        m_effectDelay?.OnPause(pause);
    }

    /// <summary>Gives the copy back and destroys the container, after the fade when there is one.</summary>
    internal void Remove(bool mayFade)
    {
        Removed = true;
        if (m_obj == null)
            return;
        if (Copy != null)
            scaleUitl?.Despawn();
        scaleUitl = null;
        m_obj.Transform.SetParent(null, true);
        if (mayFade && alphaDispose && m_obj.GetComponentInChildren<SkinnedMeshRenderer>()?.Material is { } material && material.Has(TINT))
            Tween.Alpha(material, TINT, 0, FADE_SECONDS).Owner(m_obj).OnComplete(Destroy);
        else
            Destroy();
    }

    /// <summary>Gives the copy back, which also undoes the tint of a fade, and destroys the container.</summary>
    internal void Destroy()
    {
        GameObjectUtil.DisposeGameObject(Copy);
        EngineObject.Destroy(m_obj);
    }
}
