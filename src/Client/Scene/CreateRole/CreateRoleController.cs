/// <summary>
/// The staging of the create-role scene, on its camera: camera, light, flowers and curtains go between the list and a role.
/// </summary>
[LuaVisible("CreateRoleController")]
public partial class CreateRoleController : Component
{
    const int DrivenCurtains = 2;

    public delegate void CameraAniFinish(object?[]? parameters);

    /// <summary>The camera's animator; by default the one on this object.</summary>
    [Authored]
    public Animator? cameraani;

    /// <summary>The light's animator.</summary>
    [Authored]
    public Animator? guanxianani;

    /// <summary>The flower field's animator.</summary>
    [Authored]
    public Animator? huahaiani;

    /// <summary>Stands in for the role while the list is up.</summary>
    [Authored]
    public GameObject? xuyingObj;

    [Authored]
    public Transform? Roleroot;

    /// <summary>Holds the particle systems of the flowers.</summary>
    [Authored]
    public GameObject? flowereffect;

    /// <summary>The effect that is active while a role is presented.</summary>
    [Authored]
    public GameObject? qiehuaneffect;

    /// <summary>Seconds from the start of a camera move to its callback.</summary>
    [Authored]
    public float anitime = 2;

    /// <summary>How many seconds before their end the flowers freeze.</summary>
    [Authored]
    public float taohuatime = 0.1f;

    /// <summary>The curtains' animators.</summary>
    [Authored]
    public Animator?[] lianzianis = [];

    /// <summary>The particle systems that freeze, by the names of their objects; all of them when the list is empty.</summary>
    [Authored]
    public List<string> pausePsObjNames = [];

    readonly List<TaskHandle> freezes = [];
    CameraAniFinish? finishcallback;
    object?[]? cparam;

    /// <summary>Moves the camera to present a role. A move that is still running also calls this callback at its end.</summary>
    public void PlayCameraAni(CameraAniFinish? callback, object?[]? parameters = null)
    {
        Stage(presenting: true);
        Pause();
        StartFinishTimer(callback, parameters);
    }

    /// <summary>Moves the camera back to the list of roles.</summary>
    public void PlayBackCameraAni(CameraAniFinish? callback, object?[]? parameters = null)
    {
        Stage(presenting: false);
        PauseZero();
        StartFinishTimer(callback, parameters);
    }

    /// <summary>Lets the flowers play, and freezes them just before their end.</summary>
    public void Pause()
    {
        foreach (var flowers in TakeFlowers())
            PlayFor(flowers, flowers.StartDelay + flowers.StartLifetime - taohuatime);
    }

    /// <summary>Freezes the flowers at their start.</summary>
    public void PauseZero()
    {
        foreach (var flowers in TakeFlowers())
        {
            flowers.Simulate(0);
            PlayFor(flowers, 0);
        }
    }

    protected override void OnStart()
    {
        if (cameraani == null)
            cameraani = GetComponent<Animator>();
        PauseZero();
    }

    void Stage(bool presenting)
    {
        qiehuaneffect?.SetActive(presenting);
        foreach (var animator in new[] { cameraani, guanxianani, huahaiani })
            animator?.SetBool("playsort", presenting);
        foreach (var curtain in lianzianis.Take(DrivenCurtains))
        {
            curtain?.SetBool("guan", !presenting);
            curtain?.SetBool("kai", presenting);
        }
    }

    void StartFinishTimer(CameraAniFinish? callback, object?[]? parameters)
    {
        finishcallback = callback;
        cparam = parameters;
        StartTask(Finish());

        IEnumerator Finish()
        {
            yield return Wait.Seconds(anitime);
            finishcallback?.Invoke(cparam);
        }
    }

    /// <summary>Cancels the pending freezes, and returns the particle systems that freeze.</summary>
    IEnumerable<ParticleSystem> TakeFlowers()
    {
        freezes.ForEach(StopTask);
        freezes.Clear();
        var all = flowereffect?.GetComponentsInChildren<ParticleSystem>() ?? [];
        return all.Where(flowers => pausePsObjNames.Count == 0 || pausePsObjNames.Contains(flowers.Name));
    }

    void PlayFor(ParticleSystem flowers, float seconds)
    {
        flowers.Play();
        freezes.Add(StartTask(Freeze()));

        IEnumerator Freeze()
        {
            yield return Wait.Seconds(Math.Max(0, seconds - Time.FixedStep));
            flowers.Pause();
        }
    }
}
