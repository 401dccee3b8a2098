using kq;

/// <summary>
/// The banner of a rage skill: its name and icon, and the hero posed beside them. In a joint skill a second hero stands behind.
/// </summary>
[Authored]
public sealed class NuqiEffectCtrl : Component
{
    const string FONT = "tsyt";
    static readonly Vector3 secondPosition = new(-0.8f, -0.3f, 1.1f);
    static readonly Vector3 secondAngles = new(0, 145, 0);

    /// <summary>The parent of the hero models.</summary>
    public Transform j_pos;
    public Image icon;

    /// <summary>The skill's name.</summary>
    public Text text;

    /// <summary>The hero's name.</summary>
    public Text j_name;
    public Text? hj_name;
    public ParticleAndAnimation ctrl;
    public CanvasGroup group;

    /// <summary>Seconds of the fade-in.</summary>
    public float duration = 1;
    public Curve animationCurve = Curve.Linear();

    TweenHandle? tw;
    string shownName = "";

    // each setup has performers of its own, so a model that arrives for an earlier one finds its performer dismissed
    Performer? hero;
    Performer? hero2;

    /// <param name="heroName">Shown only for the player's lord; all other heroes show the name in their table row.</param>
    /// <param name="npcId">The unit type of the hero: 0 the hero table, 1 the NPC table.</param>
    /// <param name="heroId2">The second hero, or 0.</param>
    public void SetupHero(int heroid, int skillid, string heroName, int npcId, int heroId2)
    {
        if (ConfigAsset.Instance.GetById<SkillConfig>(skillid) is { } skill)
        {
            text.text = skill.name;
            SpritePool.instance.SetSprite("skill", skill.icon, icon);
        }
        if (Shows(heroid) && heroName == shownName)
        {
            PlayTween();
            return;
        }
        OnDestry();
        var config = new cUnitConfig((uint)npcId, (uint)heroid);
        if (config.IsNull())
            return;
        j_name.text = shownName = config.lordFlag == 1 ? heroName : config.name;
        hj_name?.text = "";
        hero = new Performer(config);
        hero2 = heroId2 != 0 ? new Performer(new cUnitConfig(cUnitConfig.HERO, (uint)heroId2)) : null;
        if (hero2 != null)
            LoadRole(hero2);
        LoadRole(hero);
    }

    /// <summary>Plays the banner's appearance from its start.</summary>
    [Callable]
    public void PlayTween()
    {
        ctrl.PlayOnce();
        tw?.Kill();
        group.Alpha = 0;
        tw = Tween.Value(() => group.Alpha, alpha => group.Alpha = alpha, 1, duration).Ease(animationCurve).Owner(this);
        hero?.Rig?.topose(true);
        hero2?.Rig?.topose(true);
        PlaceSecondHero();
    }

    /// <summary>Hides the banner if it shows this hero.</summary>
    public void close(int heroid)
    {
        if (Shows(heroid))
            GameObject.SetActive(false);
    }

    /// <summary>Gives the models back.</summary>
    [Callable]
    public void OnDestry()
    {
        hero?.Dismiss();
        hero2?.Dismiss();
        hero = hero2 = null;
    }

    [Callable]
    public void OnDespawn() => OnDestry();

    protected override void OnStart()
    {
        LuaUtil.setFont(j_name, FONT);
        LuaUtil.setFont(text, FONT);
    }

    /// <summary>
    /// Places the second hero in every frame: a rig moves back to its pose's position when it starts and whenever it is shown.
    /// </summary>
    protected override void OnLateUpdate() => PlaceSecondHero();

    bool Shows(int heroid) => hero?.Config.id == heroid;

    void LoadRole(Performer performer) =>
        ModelManager
            .GetInst()
            .LoadModel("role/" + performer.Config.model_h, GameObject.Layer, (model, _) => OnLoadRole(performer, model as GameObject));

    void OnLoadRole(Performer performer, GameObject? model)
    {
        if (model == null)
            return;
        if (this == null || (performer != hero && performer != hero2))
        {
            GameObjectUtil.DisposeGameObject(model);
            return;
        }
        performer.Use = new ModelUse(model);
        PanelSorting.SortAbove(model, Transform.Parent, 1);
        model.Transform.AttachTo(j_pos);
        performer.Rig?.LoadWeaps(performer.Config.weapon_h);
        PlayTween();
    }

    /// <summary>
    /// Moves the second hero behind the first. The pose's own position is the same for both, so they would stand in each other.
    /// </summary>
    void PlaceSecondHero()
    {
        if (hero2?.Use.Model is not { } model)
            return;
        model.Transform.LocalPosition = secondPosition;
        model.Transform.LocalEulerAngles = secondAngles;
    }

    sealed class Performer(cUnitConfig config)
    {
        public cUnitConfig Config => config;
        public ModelUse Use { get; set; }
        public BindPoint? Rig => Use.Model?.GetComponent<BindPoint>();

        public void Dismiss()
        {
            Rig?.ResetParam();
            Use.GiveBack();
        }
    }
}
