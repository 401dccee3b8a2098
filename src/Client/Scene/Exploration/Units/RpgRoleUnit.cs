using kq;
using kq.res;

namespace rpg;

/// <summary>
/// The player or another player on the exploration map: a hero on a mount that can be changed, or on foot when there is none.
/// </summary>
[LuaVisible("rpg.RpgRoleUnit")]
public partial class RpgRoleUnit : RpgUnitBase
{
    const string MountShader = "Custom/role_battle";

    public GameObject? HeroModel;
    public GameObject? HorseModel;

    /// <summary>Whether a role other than the player's shows its models.</summary>
    public bool show;
    public BindPoint_horse? horse;

    [LuaHidden]
    public cUnitConfig? hero;
    public string? horse_Res;
    public LuaFunctionRef? changeSkinCallback;

    // counters of the loads of hero and mount: only the latest load of each counts
    int heroRequests;
    int horseRequests;

    /// <summary>Whether the hero walks because there is no mount, or the last one could not be loaded.</summary>
    bool onFoot;

    /// <summary>Sets what <see cref="LoadModel"/> loads; the table is not used.</summary>
    public void initLoad(uint heroid, string? horseid, LuaTableRef? datas = null)
    {
        hero = new cUnitConfig(cUnitConfig.HERO, heroid);
        horse_Res = horseid;
    }

    /// <summary>Loads the hero, and then the mount.</summary>
    public void LoadModel()
    {
        if (hero == null || hero.IsNull())
        {
            LoggerHelper.Error($"unit {id} gets no model: HeroConfig has no row {hero?.unitId}");
            return;
        }
        int request = ++heroRequests;
        ModelManager.GetInst().LoadRole(hero.model, GameObject.Layer, (model, _) => Receive(model, request == heroRequests, OnHero));
    }

    public override void towalk(bool bo)
    {
        if (onFoot)
            base.towalk(bo);
        else
            rolebind?.horseTowalk(bo);
        horse?.roleTowalk(bo);
    }

    public override void toidle(bool bo) => rolebind?.toqimaIdle(bo && !onFoot);

    /// <param name="datas">"horseid", and perhaps a "callback" that is told whether the new mount could be loaded.</param>
    public override void ChangeSkin(LuaTableRef datas)
    {
        horse_Res = datas.OptionalText("horseid");
        Held.Replace(ref changeSkinCallback, datas.ReadFunction("callback"));
        LoadHorse();
    }

    public bool IsModelInit() => HeroModel != null && HorseModel != null;

    public void ShowModel(bool flag)
    {
        show = flag;
        if (HeroModel == null || (HorseModel == null && !onFoot))
            return;
        HeroModel.SetActive(flag);
        HorseModel?.SetActive(flag);
        if (!flag)
            return;
        // a hidden animator forgets whether it was mounted, and whether it walked
        toidle(true);
        towalk(walking);
    }

    public BindPoint_horse? GetHorse() => horse;

    public override void clear()
    {
        base.clear();
        if (rolebind == null)
            HeroModel = null;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Held.Replace(ref changeSkinCallback, null);
    }

    bool IsShown => show || isMainUnit;

    void Receive(EngineObject? model, bool isLatest, Action<GameObject?> take)
    {
        if (isLatest && this != null)
            take(model as GameObject);
        else
            GameObjectUtil.DisposeGameObject(model as GameObject);
    }

    void OnHero(GameObject? model)
    {
        if (model == null)
            return;
        if (HeroModel != null)
        {
            RemoveModel(HeroModel);
            GameObjectUtil.DisposeGameObject(HeroModel);
        }
        HeroModel = model;
        AddModel(model);
        model.Transform.AttachTo(Transform);
        rolebind = model.GetComponent<BindPoint>();
        rolebind?.LoadWeaps(hero!.weapon);
        toidle(true);
        model.SetActive(IsShown);
        LoadHorse();
        UpdateShadowH(true);
    }

    void LoadHorse()
    {
        int request = ++horseRequests;
        if (string.IsNullOrEmpty(horse_Res))
            OnHorse(null);
        else
            ModelManager.GetInst().LoadHorse(horse_Res, GameObject.Layer, (model, _) => Receive(model, request == horseRequests, OnHorse));
    }

    void OnHorse(GameObject? model)
    {
        rolebind?.Transform.AttachTo(Transform);
        GameObjectUtil.DisposeGameObject(HorseModel);
        HorseModel = model;
        horse = model?.GetComponent<BindPoint_horse>();
        onFoot = model == null;
        if (model != null)
            Mount(model);
        HeroModel?.SetActive(IsShown);
        toidle(true);
        towalk(walking);
        UpdateShadowH(true);
        using var callback = changeSkinCallback;
        changeSkinCallback = null;
        callback.Report(model != null);
    }

    void Mount(GameObject model)
    {
        model.Transform.AttachTo(Transform);
        AssetLoader2.Instance?.ReplaceShader(model, "Custom/role", MountShader);
        AssetLoader2.Instance?.ReplaceShader(model, "Custom/role_ui", MountShader);
        if (horse?.role_point is { } saddle)
            rolebind?.Transform.AttachTo(saddle.Transform);
        model.SetActive(IsShown);
    }
}
