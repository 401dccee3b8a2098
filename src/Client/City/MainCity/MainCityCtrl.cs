using kq.res;

/// <summary>
/// The 3D main city, on the object of its camera. It decides nothing: scripts say which buildings are open, which red points and fires
/// show, and when the award plays.
/// </summary>
[LuaVisible("MainCityCtrl"), Authored]
public partial class MainCityCtrl : Component
{
    const string OpenShader = "Custom/Lightmap/Unlit";
    const string LockedShader = "Custom/HeighAlphaTrans";
    const string LockEffect = "E_neicheng_weijiesuowu";
    const string AwardClip = "AwardAn";
    const float LockedOpacity = 0.5f;

    static readonly Dictionary<string, (float Rim, float FadeHeight, int Alpha)> lockedLooks = new()
    {
        ["C_neicheng_lishizhanyi"] = (4.09f, 0.33f, 120),
        ["C_neicheng_paihangbang"] = (4.09f, 0.17f, 95),
        ["C_neicheng_wangzheshilian"] = (1, 0.66f, 120),
        ["C_neicheng_qiancengta"] = (4.09f, 0.93f, 133),
        ["C_neicheng_zhudian"] = (1, 0.88f, 128),
        ["C_neicheng_zhengfu"] = (1, 0.23f, 109),
        ["C_neicheng_leitai"] = (4.09f, 0.2f, 116),
        ["C_neicheng_jiuguan"] = (4.09f, 1.36f, 90),
    };

    /// <summary>The controller that started last; null once it is destroyed.</summary>
    public static MainCityCtrl? instance;

    /// <summary>With <see cref="rightBottomGo"/>, the edges that the view of a tilted device keeps within.</summary>
    public Transform? leftTopGo;
    public Transform? rightBottomGo;

    /// <summary>The buildings. Each has its id in its name, and its sign as its first child.</summary>
    public GameObject?[] cityGoList = [];
    public GameObject?[] cityRedPointList = [];

    /// <summary>The fires of single buildings, named like "fire_11".</summary>
    public GameObject?[] fireEff_cityList = [];
    public GameObject? fireEff_other;
    public Camera? cam;
    public CameraEffectBase_SG? caEffect;
    public ClipPlayer? AwardAn;

    // for scripts
    public Transform? tempTrm;
    public GameObject?[] cityTipGoList = [];
    public GameObject? AwardGo;

    /// <summary>Lock effects by the name of their building. An entry outlives its effect, so a building gets one only once.</summary>
    readonly Dictionary<string, GameObject> effDic = [];
    readonly Dictionary<string, bool> openStatus = [];
    readonly HashSet<GameObject> lockedBuildings = [];

    /// <summary>The culling mask that the camera started with.</summary>
    int maskid;

    /// <summary>Plays the award animation in a loop.</summary>
    public void showAward()
    {
        if (AwardAn == null)
            return;
        AwardAn.Enabled = true;
        AwardAn.Clip = Array.Find(AwardAn.Clips, clip => clip.Name == AwardClip) ?? AwardAn.Clip;
        PlayAward(AwardAn, ClipWrap.Loop);
    }

    /// <summary>Plays the award animation one last time.</summary>
    public void StopAn()
    {
        if (AwardAn != null)
            PlayAward(AwardAn, ClipWrap.Once);
    }

    public void HideAward() => AwardAn?.GameObject.SetActive(false);

    /// <summary>Stops drawing the scene until <see cref="show"/> is called.</summary>
    public void hide()
    {
        cam?.CullingMask = 0;
        caEffect?.run = false;
    }

    public void show() => cam?.CullingMask = (instance ?? this).maskid;

    /// <summary>Fades the picture out, over a time in seconds.</summary>
    public void showEffect_Alpha0(float tm) => caEffect?.FadeOut(tm);

    /// <summary>Fades the picture in, over a time in seconds.</summary>
    public void showEffect_Alpha1(float tm) => caEffect?.FadeIn(tm);

    /// <param name="index">The number of the red point, counted from 1.</param>
    public void SetRedPoint(int index, bool bol) => cityRedPointList[index - 1]?.SetActive(bol);

    /// <summary>Gives the open or the locked look to every building whose name contains the text: "1" also means 11.</summary>
    public void SetOpen(string id, bool bol)
    {
        openStatus[id] = bol;
        foreach (var (i, building) in cityGoList.Index())
        {
            if (building == null)
                LoggerHelper.Error("MainCityCtrl cityGoList[i] is nil,i is-->" + i);
            else if (!building.Name.Contains(id))
                continue;
            else if (bol)
                ShowOpen(building);
            else
                ShowLocked(building);
        }
    }

    /// <summary>Switches the fire of the scene, and those of the open buildings.</summary>
    public void SetFire(bool fireBol)
    {
        if (fireEff_other == null)
        {
            LoggerHelper.Error("MainCityCtrl fireEff_other is nil");
            return;
        }
        fireEff_other.SetActive(fireBol);
        foreach (var (i, fire) in fireEff_cityList.Index())
        {
            if (fire == null)
                LoggerHelper.Error("MainCityCtrl fireEff_cityList[i] is nil,i-->" + i);
            else if (fire.Name.Split('_') is [_, var id, ..] && openStatus.GetValueOrDefault(id))
                fire.SetActive(fireBol);
        }
    }

    /// <summary>Tunes the locked look of a material that is known by its name; the id is not used.</summary>
    public void ChangeShaderProperty(Material material, string? id)
    {
        if (!lockedLooks.TryGetValue(material.Name.Replace(" (Instance)", ""), out var look))
            return;
        material.SetFloat("_RimIntensity", look.Rim);
        material.SetFloat("_MaxHeightToAlpha", look.FadeHeight);
        material.SetColor("_MainColor", Color.FromBytes(255, 255, 255, look.Alpha));
    }

    protected override void OnStart()
    {
        instance = this;
        maskid = cam?.CullingMask ?? 0;
        SceneCameras.Enter(SceneKind.MainCity, cam);
        Messenger.AddListener(UIEventType.HIDE_CUR_SCEEN, hide);
        Messenger.AddListener(UIEventType.SHOW_CUR_SCEEN, show);
        AwardGo = null;
        AwardAn?.Wrap = ClipWrap.Loop;
        Messenger.Broadcast(MainCityEventType.INIT);
    }

    protected override void OnDestroyed()
    {
        Transform.Parent?.GameObject.GetComponent<LightMapChecker>()?.OnDestory();
        Messenger.RemoveListener(UIEventType.HIDE_CUR_SCEEN, hide);
        Messenger.RemoveListener(UIEventType.SHOW_CUR_SCEEN, show);
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    static void PlayAward(ClipPlayer award, ClipWrap wrap)
    {
        award.GameObject.SetActive(true);
        award.Wrap = wrap;
        award.Play(AwardClip);
    }

    void ShowOpen(GameObject building)
    {
        SetShader(building, OpenShader);
        if (lockedBuildings.Remove(building))
            SetOpacity(building, 1);
        Destroy(effDic.GetValueOrDefault(building.Name));
        SignOf(building)?.SetActive(true);
    }

    void ShowLocked(GameObject building)
    {
        SetShader(building, LockedShader);
        SetOpacity(building, LockedOpacity);
        lockedBuildings.Add(building);
        if (effDic.ContainsKey(building.Name))
            return;
        AssetLoader2.Instance?.LoadAsset(
            $"effect/{LockEffect.ToLowerInvariant()}.vaskel",
            LockEffect,
            typeof(GameObject),
            (template, _) => AttachLockEffect(building, template)
        );
    }

    void AttachLockEffect(GameObject building, EngineObject? template)
    {
        // while the effect was loading, the building may have been opened, or locked again
        if (building == null || !lockedBuildings.Contains(building) || effDic.GetValueOrDefault(building.Name) != null)
            return;
        if (template is not GameObject look)
        {
            LoggerHelper.Error("MainCityCtrl effGo is nil");
            return;
        }
        var effect = GameObject.Instantiate(look);
        effect.Transform.AttachTo(building.Transform);
        effDic[building.Name] = effect;
    }

    /// <summary>
    /// Sets the shader on a material of the building's own: the shared material belongs to its bundle, which outlives the scene.
    /// </summary>
    static void SetShader(GameObject building, string shader)
    {
        _ = building.GetComponent<Renderer>()?.Material;
        AssetLoader2.Instance?.ReplaceShaderGo(building, "", shader);
    }

    static void SetOpacity(GameObject building, float opacity)
    {
        building.GetComponent<MeshRenderer>()?.Material?.SetColor("_Color", Color.White.WithAlpha(opacity));
        SignOf(building)?.GetComponent<SpriteRenderer>()?.Material?.SetFloat("_Transparency", opacity);
    }

    static GameObject? SignOf(GameObject building) => building.Transform.ChildCount > 0 ? building.Transform.GetChild(0).GameObject : null;
}
