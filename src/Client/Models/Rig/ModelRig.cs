/// <summary>What the rigs of characters, mounts and weapons share: the model's own effects follow its scale.</summary>
[LuaVisible("ModelRig")]
public abstract partial class ModelRig : Component
{
    /// <summary>The scale that the effects were given last.</summary>
    [Authored]
    public float scaleFactor = 1;

    [Authored]
    public GameObject?[]? effectArray = [];

    readonly List<EffectScaler> effectScalerList = [];
    WorldScaleWatch watch = new();
    Animator? _aim;

    /// <summary>Scales the model's effects, and on request the model too. A negative scale is ignored.</summary>
    public void SetScale(float scale, bool scaleModel = false)
    {
        if (scale < 0 || !CanScale)
            return;
        scaleFactor = scale;
        if (scaleModel)
            Transform.LocalScale = new Vector3(scale);
        if (effectScalerList.Count == 0)
            effectScalerList.AddRange(Effects.Select(effect => EffectScaler.Create(effect, scale, false)));
        else
            foreach (var scaler in effectScalerList)
                scaler.SetScale(scale, false);
    }

    /// <summary>The model's animator, which is switched on when it is first needed.</summary>
    protected Animator? aim
    {
        get
        {
            if (_aim == null && (_aim = GetComponent<Animator>()) != null)
                _aim.Enabled = true;
            return _aim;
        }
    }

    protected IEnumerable<GameObject> Effects => (effectArray ?? []).Where(effect => effect != null)!;

    protected virtual bool CanScale => true;

    protected bool HasEffects => effectArray is { Length: > 0 };

    protected override void OnStart()
    {
        if (HasEffects)
            SetScale(Transform.LossyScale.X);
    }

    protected override void OnUpdate()
    {
        if (HasEffects)
            FollowScale();
    }

    protected void FollowScale()
    {
        if (watch.HasChanged(Transform, out float scale))
            SetScale(scale);
    }

    /// <summary>Makes the next frame scale the effects, whether or not the model's scale has changed.</summary>
    protected void ForgetScale() => watch = new();

    /// <summary>Switches a flag of the animator and returns its new value.</summary>
    protected bool Toggle(string flag)
    {
        bool value = aim?.GetBool(flag) != true;
        aim?.SetBool(flag, value);
        return value;
    }
}
