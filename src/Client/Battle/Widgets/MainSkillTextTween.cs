/// <summary>
/// Animates the name of a main skill over its caster: the first child swells, settles and rises, then the object hides itself. An animation
/// that is hidden halfway resumes when the object is shown again.
/// </summary>
[Authored]
public partial class MainSkillTextTween : Component
{
    static readonly Vector3 startPos = new(0, 10, 0);

    // the seconds of swelling, settling and rising
    public float BaoStep1Tm;
    public float BaoStep2Tm;
    public float BaoStep3Tm;

    /// <summary>The greatest scale.</summary>
    public float BaoScale;

    /// <summary>The speed at which the rise begins.</summary>
    public float BaoSpeed3;
    public bool m_bPause;

    /// <summary>The label that shows the skill's name.</summary>
    public Text? curUseLabel;

    Transform? txtTrans;
    Stage stage;

    /// <summary>Seconds spent in the stage.</summary>
    float stageSeconds;

    public enum Stage
    {
        STEP1,
        STEP2,
        STEP3,
        END,
    }

    protected override void OnStart()
    {
        txtTrans = Transform.ChildCount > 0 ? Transform.GetChild(0) : null;
        Init();
    }

    protected override void OnUpdate()
    {
        if (m_bPause || txtTrans == null)
            return;
        switch (stage)
        {
            case Stage.STEP1:
                BaoProcessStep1(txtTrans);
                break;
            case Stage.STEP2:
                BaoProcessStep2(txtTrans);
                break;
            case Stage.STEP3:
                BaoProcessStep3(txtTrans);
                break;
            default:
                Init();
                GameObject.SetActive(false);
                break;
        }
    }

    void Init()
    {
        Enter(Stage.STEP1);
        txtTrans?.LocalPosition = startPos;
        txtTrans?.LocalScale = Vector3.One;
    }

    void BaoProcessStep1(Transform text)
    {
        if (stageSeconds >= BaoStep1Tm)
        {
            Enter(Stage.STEP2);
            return;
        }
        stageSeconds += Time.Delta;
        Scale(text, float.Lerp(1, BaoScale, PartOf(BaoStep1Tm)));
    }

    void BaoProcessStep2(Transform text)
    {
        stageSeconds += Time.Delta;
        if (stageSeconds >= BaoStep2Tm)
            Enter(Stage.STEP3);
        else
            Scale(text, float.Lerp(BaoScale, 1, PartOf(BaoStep2Tm)));
    }

    void BaoProcessStep3(Transform text)
    {
        if (stageSeconds >= BaoStep3Tm)
        {
            Enter(Stage.END);
            return;
        }
        stageSeconds += Time.Delta;
        float slowing = float.Lerp(1, 0.5f, PartOf(BaoStep3Tm));
        text.LocalPosition = startPos + new Vector3(0, slowing * stageSeconds * BaoSpeed3, 0);
    }

    void Enter(Stage next)
    {
        stage = next;
        stageSeconds = 0;
    }

    float PartOf(float seconds) => Math.Min(stageSeconds / seconds, 1);

    static void Scale(Transform text, float scale) => text.LocalScale = new Vector3(scale, scale, 1);
}
