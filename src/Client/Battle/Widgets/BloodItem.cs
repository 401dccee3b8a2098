using kq.BattleScene;
using uiext;

/// <summary>
/// The bars over a unit: hit points and, for heroes, rage, of which several full bars lie on each other in changing colours.
/// </summary>
[Authored]
public partial class BloodItem : Component
{
    // the type values of UpdateValue
    public const int HP = 1;
    public const int ANGER = 3;

    // the type values of SetHideOrGray
    public const int SHOWN = 1;
    public const int GRAY = 2;
    public const int HIDDEN = 3;

    const float FILL_SECONDS = 0.5f;
    const string GLOW = "effect/E_UI_zhuangbeikuang_chengse_03";

    public Image? bloodValue;

    /// <summary>The last full bar of rage, below the one that is filling.</summary>
    public Image? angerValueBg;
    public Image? angerValue;

    /// <summary>The name tip, which a tap on the bar shows.</summary>
    public GameObject? tips;

    /// <summary>The colour of the rage bar above an odd number of full bars.</summary>
    public Color angerColor1 = Color.FromBytes(239, 136, 136);

    /// <summary>The colour of the rage bar above an even number of full bars.</summary>
    public Color angerColor2 = Color.FromBytes(255, 30, 190);

    /// <summary>A hero's name, or the number of a formation's soldiers.</summary>
    public Text? label;
    public uint unitID;

    TweenHandle? hpTw;
    TweenHandle? angerTw;

    // the fills that the bars are heading for
    float hp;
    float anger;
    uint angerEffectId;

    /// <param name="value">The fill, where 1 is a full bar; rage may be more than 1.</param>
    /// <param name="type"><see cref="HP"/> or <see cref="ANGER"/>; any other changes only the label.</param>
    public void UpdateValue(float value, int type, string str)
    {
        label?.Content = str;
        if (type == HP)
        {
            hp = value;
            Fill(bloodValue, hp, ref hpTw);
        }
        else if (type == ANGER)
        {
            int fullBars = value > 1 ? (int)value : 0;
            anger = value - fullBars;
            StackAnger(fullBars);
            Fill(angerValue, anger, ref angerTw);
        }
    }

    /// <summary>Switches the glow of the rage bar: 1 on, any other value off.</summary>
    public void SetAngerEffect(int param)
    {
        if (param != 1)
        {
            if (angerEffectId != 0)
                UIEffectLayer.instance?.Remove(angerEffectId);
            angerEffectId = 0;
        }
        else if (angerEffectId == 0 && angerValue != null && UIEffectLayer.instance is { } effects)
            angerEffectId = effects.Add(GLOW, angerValue.GameObject, default, new Vector3(1, 0.1f, 1), Quaternion.Identity, null);
    }

    /// <summary>Shows, greys or hides the bars. Hidden bars that turn grey stay hidden.</summary>
    public void SetHideOrGray(int type)
    {
        if (type is SHOWN or GRAY)
        {
            float alpha = type == GRAY ? 0.5f : 1;
            bloodValue?.Color = bloodValue.Color.WithAlpha(alpha);
            angerValue?.Color = angerValue.Color.WithAlpha(alpha);
        }
        if (type is SHOWN or HIDDEN)
            GameObject.SetActive(type == SHOWN);
    }

    /// <summary>True toggles the name tip, false hides it.</summary>
    public void OnShowNameTips(bool flag) => tips?.SetActive(flag && !tips.ActiveSelf);

    /// <summary>Toggles this unit's tip and closes all others.</summary>
    [Callable]
    public void OnGoClick() => FightUtil.OnShowBloodNameTips(unitID);

    protected override void OnEnabled()
    {
        hpTw?.Kill();
        angerTw?.Kill();
        bloodValue?.FillAmount = hp;
        angerValue?.FillAmount = anger;
        OnShowNameTips(false);
    }

    protected override void OnDestroyed() => SetAngerEffect(0);

    static void Fill(Image? bar, float value, ref TweenHandle? tween)
    {
        tween?.Kill();
        tween = bar != null ? Tween.Fill(bar, value, FILL_SECONDS) : null;
    }

    /// <summary>
    /// Colours the rage bars for a number of full ones. A bar that begins a new layer grows from empty. The opacity is kept, so that a grey
    /// bar stays grey.
    /// </summary>
    void StackAnger(int fullBars)
    {
        bool odd = fullBars % 2 == 1;
        angerValueBg?.GameObject.SetActive(fullBars > 0);
        if (fullBars > 0)
            angerValueBg?.Color = odd ? Color.White : angerColor1;
        if (angerValue == null)
            return;
        var shown = angerValue.Color;
        if (fullBars > 0 && (Is(Color.White) || (!odd && Is(angerColor1))))
            angerValue.FillAmount = 0;
        var layer = odd ? angerColor1 : angerColor2;
        angerValue.Color = (fullBars > 0 ? layer : Color.White).WithAlpha(shown.A);

        bool Is(Color color) => color.WithAlpha(shown.A) == shown;
    }
}
