using kq;
using kq.city;
using kq.siege;

/// <summary>The controller on the model of a siege building. This file: aiming, animation and the bar of hit points.</summary>
[LuaVisible]
public partial class F2BuildingCtrl : Component
{
    /// <summary>The building; null for a map object that no building has taken, and once the building has given up this model.</summary>
    public F2Building? parent;
    public F2Soldier? attackTarget;

    /// <summary>The <see cref="Turret"/> direction of the building's last attack.</summary>
    public int lookDir;

    // the animation and the renderer of the child "main"
    public F2Animation? f2Ani;
    public SpriteRenderer? mainSr;

    [Authored]
    public Animator? animator;
    public float curHp = 100;
    public float maxHp = 100;

    HitPointBar? bar;

    public Transform? hpTransform => bar?.Transform;

    /// <summary>Links this controller and a building both ways. A controller that the building had before is retired.</summary>
    public void SetParent(F2Building building)
    {
        if (building.Ctrl is { } former && former != this)
            former.Retire();
        parent = building;
        building.ctrl = this;
    }

    [Callable]
    public void PlayAttack() => PlayAttackAniLookAt();

    public void PlayAttackAniLookAt()
    {
        if (f2Ani == null || attackTarget?.Body is not { } target)
            return;
        lookDir = SetLookAt(target.Position.AsVector2());
        if (lookDir != Turret.NoDirection)
            PlayF2Ani("attack", lookDir.ToString());
    }

    /// <summary>Returns the direction of a point.</summary>
    public int SetLookAt(Vector2 pos) => Turret.DirectionTo(Transform.Position.AsVector2(), pos);

    public void PlayF2Ani(string name, string index, bool isLoop = false, bool isYoYo = false, int forceFrameRate = 0) =>
        Turret.Play(f2Ani, name, index, isLoop, isYoYo, forceFrameRate);

    public void StopAllInvoke()
    {
        CancelInvoke(nameof(PlayAttack));
        lookDir = Turret.NoDirection;
    }

    /// <summary>Returns the world position where the building's projectiles start.</summary>
    public Vector3 getAttackPoint() => Turret.AttackPoint(Transform, lookDir);

    /// <param name="eState">One of <see cref="eRoleAnimaState"/>.</param>
    public void PlayByStatus(int eState, int skillIndex = 0)
    {
        if (animator == null)
            return;
        animator.Speed = 1;
        UnitAnimator.Play(animator, eState, eState == eRoleAnimaState.ATTACK ? 1 : skillIndex);
    }

    public void HPChange(float curHp, float maxHp)
    {
        this.curHp = Math.Max(curHp, 0);
        this.maxHp = maxHp;
        parent?.unitInfo?.hp = this.curHp;
        bar ??= CreateBar();
        bar?.Show(HitPointBar.FractionOf(curHp, maxHp));
    }

    [Callable]
    public void onAttack() => parent?.Tell("AttackDone");

    /// <summary>
    /// Detaches this controller now: the component is destroyed only at the frame's end, when the model may have its next owner.
    /// </summary>
    internal void Retire()
    {
        StopAllInvoke();
        clearSurroundSoldiers();
        UnitParts.Dispose(hpTransform);
        bar = null;
        if (parent?.ctrl == this)
            parent.ctrl = null;
        parent = null;
        Destroy(this);
    }

    protected override void OnStart()
    {
        GetComponentInChildren<UIDepth>()?.setorder();
        if (f2Ani != null || Transform.Find("main") is not { } main)
            return;
        f2Ani = main.GameObject.GetComponent<F2Animation>();
        mainSr = main.GameObject.GetComponent<SpriteRenderer>();
    }

    HitPointBar? CreateBar()
    {
        var created = HitPointBar.Create("BuildingHPTitle", "BuildingHp", Transform);
        if (GetComponent<F2BindPoint>() is not { } points)
            created?.Transform.LocalPosition = -Vector3.UnitZ;
        else if (points.getTop() is { } top)
            created?.Transform.Position = top.Position;
        return created;
    }
}
