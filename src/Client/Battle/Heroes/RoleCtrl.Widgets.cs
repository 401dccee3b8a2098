using kq.model;

namespace kq;

// The widgets over the head. A widget whose template is missing is absent, and requests to it are skipped.
public partial class RoleCtrl
{
    public const float MAINSKILL_SHOW_TIME_MAX = 3;

    const string BOSS_CIRCLE = "ui_boss_guangquan";
    const float SUPER_BAR_SCALE = 1.3f;

    /// <summary>The life time of effects that stay until they are removed.</summary>
    const float FOR_GOOD = 1e9f;

    // the offsets of floating texts from the hero's head
    static readonly Vector3 topOffset = new(0, 0.7f, 0);
    static readonly Vector3 leftOffset = new(-1, -1, 0);
    static readonly Vector3 rightOffset = new(1, -1, 0);
    static readonly Vector3 secondOffset = new(0, -0.1f, 0);

    readonly List<cBuffItem> buffIconItemList = [];
    Camera? uiCamera;
    bool widgetsMade;

    /// <summary>True while the chat bubble is wanted, even when it is hidden with the hero.</summary>
    bool chatShown;

    /// <summary>
    /// True once the head bar has been placed. The bar stands still in a pause, but one that appears then is put over the head once.
    /// </summary>
    bool barPlaced;

    /// <summary>The handle of the circle under a boss; 0 without one.</summary>
    int circleEffectID;

    /// <summary>Seconds for which the skill name still follows the head.</summary>
    float skillNameSeconds;

    public BloodItem? bloodTransform { get; private set; }
    public Transform? superSkillTransform { get; private set; }
    public Transform? mainSkillTextTransform { get; private set; }
    public Transform? headBuffIconTransform { get; private set; }
    public Transform? chatTransform { get; private set; }

    /// <summary>The top point of the rig, or the model itself.</summary>
    public Transform headTransform => binds?.point_top?.Transform ?? Transform;

    /// <summary>The anchor of floating texts beside the hero, on the side away from the enemy.</summary>
    public Vector3 popTextPosition => headTransform.Position + topOffset + (IsOwnSide ? leftOffset : rightOffset);

    /// <summary>The anchor of floating texts above the hero's head.</summary>
    public Vector3 popTextPosition2 => headTransform.Position + topOffset + secondOffset;

    /// <summary>
    /// Shows or hides the head bar. Works before the bar is made too: with pooled models, a battle's first stage begins that early. The bar of
    /// a dead hero comes when the hero rises.
    /// </summary>
    public void ShowHbar(bool show)
    {
        parent.headBar.Shown = show;
        ShowWidget(bloodTransform?.Transform, show && !parent.isDead);
    }

    /// <param name="type"><see cref="BloodItem.HP"/> or <see cref="BloodItem.ANGER"/>.</param>
    public void UpdateHBar(int type)
    {
        float value = type switch
        {
            BloodItem.HP when uinfo.hpMax > 0 => (float)uinfo.hp / uinfo.hpMax,
            BloodItem.ANGER when uinfo.angerMax > 0 => (float)uinfo.anger / uinfo.angerMax,
            _ => 0,
        };
        bloodTransform?.UpdateValue(value, type, uinfo.ColorName);
    }

    public void SetHpMpHideOrGray(int type)
    {
        if (type is BloodItem.SHOWN or BloodItem.GRAY)
            parent.headBar.Gray = type == BloodItem.GRAY;
        bloodTransform?.SetHideOrGray(type);
        if (type is BloodItem.SHOWN or BloodItem.HIDDEN)
            ShowHbar(type == BloodItem.SHOWN);
    }

    public void SetUnitMpEffect(int param)
    {
        parent.headBar.Glow = param;
        bloodTransform?.SetAngerEffect(param);
    }

    public void OnShowBloodNameTips(bool flag) => bloodTransform?.OnShowNameTips(flag);

    /// <param name="val">The fraction of the charge time that has gone by; at 1 the bar is hidden.</param>
    public void ShowSuperSkillbar(float val)
    {
        if (superSkillTransform?.GameObject.GetComponentInChildren<Slider>(includeInactive: true) is not { } slider)
            return;
        bool charging = val < 1;
        slider.Value = charging ? val : 0;
        ShowWidget(superSkillTransform, charging);
    }

    public void breakSuperSkillbar() => ShowSuperSkillbar(1);

    /// <summary>Shows or hides the skill's name. The label follows the head for three seconds; its own animation hides it.</summary>
    public void showMainSkillText(bool bShow, string skillName)
    {
        mainSkillTextTransform?.GameObject.GetComponent<MainSkillTextTween>()?.curUseLabel?.Content = skillName;
        skillNameSeconds = bShow ? MAINSKILL_SHOW_TIME_MAX : 0;
        ShowWidget(mainSkillTextTransform, bShow);
    }

    /// <summary>Shows or hides the row of buff icons. A row without entries stays hidden, and so does that of a dead hero.</summary>
    public void setHeadBuffIconShow(bool b) => ShowWidget(headBuffIconTransform, b && parent.curBuffIconList.Count > 0 && !parent.isDead);

    public void SetChatShow(bool _show)
    {
        chatShown = _show && chatTransform != null; // a bubble that is made later would come without its text
        ShowWidget(chatTransform, _show);
    }

    public void ShowChatText(string _text)
    {
        SetChatShow(true);
        chatTransform?.GameObject.GetComponentInChildren<Text>(includeInactive: true)?.Content = _text;
    }

    /// <param name="popId">A row of the floating font table, which also chooses the anchor.</param>
    public void AddUnitPopText(int popId, string str)
    {
        if (ConfigAsset.Instance.GetById<FightFloatingFontConfig>(popId) is not { } font)
            return;
        var anchor = font.fontType == 1 ? popTextPosition : popTextPosition2;
        parent.battleScene.popTextPlayer?.AddPopTextNew(uinfo.unitID, uinfo.sid, str, anchor, font);
    }

    bool IsOwnSide => parent.roleType == battleSide.SELF;

    Transform?[] Widgets => [bloodTransform?.Transform, superSkillTransform, mainSkillTextTransform, headBuffIconTransform, chatTransform];

    /// <summary>Shows or hides a widget. The widgets of a hidden hero stay hidden.</summary>
    void ShowWidget(Transform? widget, bool shown) => HeadWidgets.Show(widget, shown && IsActive);

    void CreateWidgets()
    {
        if (widgetsMade)
            return;
        widgetsMade = true;
        uiCamera = GameObjectUtil.getUiCamera();
        CreateHeadBar();
        if (uinfo.isBoss && !parent.isDead)
            CreateBossCircle();
        if (uinfo.hasSuperSkill)
            superSkillTransform = HeadWidgets.CreateHidden("SuperSkillProBar");
        superSkillTransform?.LocalScale = new Vector3(SUPER_BAR_SCALE);
        mainSkillTextTransform = HeadWidgets.CreateHidden("MainSkillText");
        headBuffIconTransform = HeadWidgets.CreateHidden("HeadBuffIcon");
        chatTransform = HeadWidgets.CreateHidden(IsOwnSide ? "ChatItemLeft" : "ChatItemRight");
        UpdateBuffIcons();
        ShowStandingWidgets();
    }

    /// <summary>
    /// Creates the head bar and fills it while hidden, so that the bar appears with its values instead of running up to them.
    /// </summary>
    void CreateHeadBar()
    {
        bloodTransform = HeadWidgets
            .CreateHidden(uinfo.sid == 2 ? "HeroBloodItem2" : "HeroBloodItem")
            ?.GameObject.GetComponent<BloodItem>();
        if (bloodTransform == null)
            return;
        bloodTransform.unitID = uinfo.unitID;
        UpdateHBar(BloodItem.HP);
        UpdateHBar(BloodItem.ANGER);
        if (parent.headBar.Gray)
            bloodTransform.SetHideOrGray(BloodItem.GRAY);
        bloodTransform.SetAngerEffect(parent.headBar.Glow);
    }

    void CreateBossCircle()
    {
        if (ConfigAsset.Instance.GetById<EffectConfig>(BOSS_CIRCLE) is not { } row)
            return;
        circleEffectID = EffectManager
            .GetInst()
            .CreateEffect(
                BOSS_CIRCLE,
                parent.GetBone(row.bind),
                Vector3.Zero,
                ownID: (int)uinfo.unitID,
                liveTime: FOR_GOOD,
                playCallback: (circle, _, _) => circle.Transform.LocalScale = parent.GetModelScale(),
                layer: LayerConst.DEFAULT,
                param: [parent]
            );
    }

    /// <summary>Shows head bar, buff icons and chat bubble, each as it was last asked for.</summary>
    void ShowStandingWidgets()
    {
        ShowHbar(parent.headBar.Shown);
        setHeadBuffIconShow(true);
        ShowWidget(chatTransform, chatShown);
    }

    void HideWidgets() => Array.ForEach(Widgets, widget => HeadWidgets.Show(widget, false));

    void DestroyWidgets() => Array.ForEach(Widgets, HeadWidgets.Destroy);

    /// <summary>Shows one icon for each sprite name of each buff entry, in order; icons left over are hidden.</summary>
    void UpdateBuffIcons()
    {
        if (headBuffIconTransform == null)
            return;
        int used = 0;
        foreach (var entry in parent.curBuffIconList)
        foreach (string? icon in entry.buffIcon)
        {
            if (used == buffIconItemList.Count)
                buffIconItemList.Add(new cBuffItem(this));
            buffIconItemList[used++].UpdateData(icon, entry.mark);
        }
        foreach (var spare in buffIconItemList.Skip(used))
            spare.SetActive(false);
        if (parent.curBuffIconList.Count == 0)
            setHeadBuffIconShow(false);
    }

    void UpdateSkillName()
    {
        if (skillNameSeconds > 0)
            skillNameSeconds -= Time.Delta;
    }

    void FollowHead()
    {
        var head = headTransform.Position;
        HeadWidgets.Place(headBuffIconTransform, head, uiCamera, 0, 50);
        if (IsOwnSide)
            HeadWidgets.Place(chatTransform, head, uiCamera, 120, -100);
        else
            HeadWidgets.Place(chatTransform, head, uiCamera, -300, -150);
        if (m_bPauseCtrl)
        {
            HeadWidgets.Show(superSkillTransform, false);
            HeadWidgets.Show(mainSkillTextTransform, false);
            if (barPlaced)
                return;
        }
        barPlaced = HeadWidgets.Place(bloodTransform?.Transform, head, uiCamera, 0, 10);
        HeadWidgets.Place(superSkillTransform, head, uiCamera, 0, 30);
        if (skillNameSeconds > 0)
            HeadWidgets.Place(mainSkillTextTransform, head, uiCamera, 0, 30);
    }
}
