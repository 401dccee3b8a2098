/// <summary>
/// The root of a stage on which one hero presents a skill. The owner destroys the stage after the end, and the model goes with it.
/// </summary>
public partial class SkillShowSceneMono : Component
{
    /// <summary>Seconds from <see cref="Play"/> to the skill.</summary>
    [Authored]
    public float delayTime;

    /// <summary>Seconds from <see cref="Play"/> to the end.</summary>
    [Authored]
    public float finishTime;

    [Authored]
    public Animator? camAnimator;

    [Authored]
    public Transform? roleParent;

    BindPoint? role;
    int skillId;
    bool loadDone;
    float curTime;
    bool isPlay;
    Action? onEndCallBack;

    /// <summary>
    /// Hides the stage until the hero stands on it. One of the two callbacks is called, unless the stage is destroyed first.
    /// </summary>
    /// <param name="loadFailedCallBack">Called when the model cannot be loaded; the stage stays hidden.</param>
    public void CreateRole(string name, int skillId, Action? loadOkCallBack, Action? loadFailedCallBack = null)
    {
        GameObject.SetActive(false);
        this.skillId = skillId;
        ModelManager.GetInst().LoadRole(name, Layers.Default, OnLoaded);

        void OnLoaded(EngineObject? loaded, object?[]? param)
        {
            if (!Alive(this))
                GameObjectUtil.DisposeGameObject(loaded as GameObject);
            else if (loaded is not GameObject model)
                loadFailedCallBack?.Invoke();
            else
            {
                model.Transform.AttachTo(roleParent ?? Transform);
                role = model.GetComponent<BindPoint>();
                loadDone = true;
                GameObject.SetActive(true);
                loadOkCallBack?.Invoke();
            }
        }
    }

    /// <summary>Starts the camera's animation and the skill. Does nothing before the hero's model has loaded.</summary>
    public void Play(Action? endCallBack)
    {
        if (!loadDone)
            return;
        onEndCallBack = endCallBack;
        isPlay = true;
        curTime = 0;
        camAnimator?.SetTrigger("play");
        if (delayTime > 0)
            Invoke(nameof(ShowSkill), delayTime);
        else
            ShowSkill();
    }

    [Callable]
    public void ShowSkill()
    {
        if (role == null)
            return;
        role.skillshow();
        role.ShowEffectFx(skillId);
    }

    protected override void OnUpdate()
    {
        if (!isPlay)
            return;
        curTime += Time.Delta;
        if (curTime < finishTime)
            return;
        isPlay = false; // cleared before the callback, which may throw or call Play again
        onEndCallBack?.Invoke();
    }
}
