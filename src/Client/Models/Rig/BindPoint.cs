/// <summary>
/// The rig on the root of every character model: it knows the model's points and bones, drives its animator, and hands it its weapons.
/// Battle units, panels and scripts act on a model only through it. This file holds what templates fill, the life cycle and the reactions.
/// </summary>
[LuaVisible("BindPoint")]
public partial class BindPoint : ModelRig
{
    const float PUSH_SECONDS = 0.5f;

    [Authored]
    public GameObject? weapon_left;

    [Authored]
    public GameObject? weapon_right;

    [Authored]
    public GameObject?[]? weapon_others;

    /// <summary>The point above the head, for bars and floating texts.</summary>
    [Authored]
    public GameObject? point_top;

    /// <summary>The point at the feet.</summary>
    [Authored]
    public GameObject? point_botom;

    [Authored]
    public GameObject? point_hit;

    [Authored]
    public GameObject? weapon_effect_left;

    [Authored]
    public GameObject? weapon_effect_right;

    /// <summary>The effect points, one for each of <see cref="weapon_others"/>.</summary>
    [Authored]
    public GameObject?[]? weapon_effect_others;

    /// <summary>The points where bullets start; the tables count them from 1.</summary>
    [Authored]
    public GameObject?[]? BilletPos;

    /// <summary>The local position, scale and Euler angles of the pose state.</summary>
    [Authored]
    public Vector3 PoseOffset;

    [Authored]
    public Vector3 PoseOffset_Scale = Vector3.One;

    [Authored]
    public Vector3 PoseOffset_Rotation = Vector3.One;

    /// <summary>"pose" while the model is to come up posed.</summary>
    [Authored]
    public string startState = "";

    // only scripts read these four
    [Authored]
    public Curve? anim;

    [Authored]
    public string horseModelID = "";

    [Authored]
    public float horseScale = 1;

    [Authored]
    public bool isShadowH = true;

    /// <summary>The rotation before the last push-back.</summary>
    Quaternion old = Quaternion.Identity;

    /// <summary>Fades the whole model in or out within <paramref name="tm"/> seconds.</summary>
    public void uiRoleFade(bool show, float tm) => Fade.Start(show, tm);

    /// <summary>Raises the sorting order of all active renderers by one.</summary>
    [Callable]
    public void setorder()
    {
        foreach (var renderer in GetComponentsInChildren<Renderer>())
            renderer.SortingOrder++;
    }

    [Callable]
    public void animinit() => anim = Curve.EaseInOut(0, 0, 5, 1);

    /// <summary>Plays the reaction to a hit and pushes the model by a local offset, where it stays.</summary>
    [Callable]
    public void showHit(Vector3 offset)
    {
        old = Transform.LocalRotation;
        var push = new Curve();
        push.Add(0, 0);
        push.Add(0.4f, 0.7f);
        push.Add(0.5f, 1);
        Tween.MoveLocal(Transform, Transform.LocalPosition + offset, PUSH_SECONDS).Ease(push).OnComplete(fin);
        changeState("tskill", 1);
    }

    [Callable]
    public void fin() => Transform.LocalRotation = old;

    public Vector3 LocalPositionX() => Transform.LocalPosition;

    public void SetLocalPositionX(Vector3 v) => Transform.LocalPosition = v;

    /// <summary>Plays a shake on the animator of the main camera.</summary>
    [Callable]
    public void onShake(AnimatorController? controller)
    {
        if (controller == null || Camera.Main?.GetComponent<Animator>() is not { } camera)
            return;
        camera.Controller = controller;
        camera.SetTrigger("play");
    }

    /// <summary>Flashes the battle's screen <paramref name="c"/> times.</summary>
    [Callable]
    public void onShan(int c)
    {
        if (BattleSceneController.instance != null)
            BattleSceneController.instance.openShan(c);
    }

    /// <summary>
    /// Restores the opacity and ends tasks and pose when the model is hidden. Scripts also call this method on a model that stays
    /// shown.
    /// </summary>
    public void OnDisable()
    {
        Fade.setAlpha(1);
        StopAllTasks();
        skilling = false;
        if (startState == POSE)
            ResetParam();
    }

    /// <summary>
    /// Ends the fade, the approach and the pending stance, which outlast mere hiding, when the model goes back to its pool.
    /// </summary>
    [Callable, LuaHidden]
    public void OnDespawn()
    {
        Fade.Stop();
        runing = false;
        standBol = false;
    }

    ModelFade Fade => field ??= new ModelFade(GameObject);

    protected override void OnCreated() => startState = "";

    protected override void OnStart()
    {
        isHighModel = Name.Contains("_High") || Name.Contains("_high") || Name.Contains("_pbr");
        TakeStartState();
        base.OnStart();
    }

    protected override void OnEnabled() => TakeStartState();

    protected override void OnDisabled() => OnDisable();

    protected override void OnUpdate()
    {
        base.OnUpdate();
        Fade.Update();
    }
}
