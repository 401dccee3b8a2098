using System.Globalization;
using kq;
using kq.city;

/// <summary>
/// The controller on the model of a city building: turns the building towards a target and plays its attack. Directions are those of
/// <see cref="Turret"/>; the callable methods serve the events of the model's own animations.
/// </summary>
public class BuildBuildingCtrl : Component
{
    public BuildBuilding? parent;
    public int lookDir = Turret.NoDirection;

    Animator? animator;
    F2Animation? f2Ani;
    IAimTarget? attackTarget;

    public void SetParent(BuildBuilding? record)
    {
        if (record == null)
            return;
        parent = record;
        record.Ctrl = this;
    }

    /// <summary>Returns the direction towards a world point.</summary>
    public int SetLookAt(Vector2 pos) => Turret.DirectionTo(Transform.Position.AsVector2(), pos);

    public void PlayAttackAniLookAt(float x, float y)
    {
        if (f2Ani == null)
            return;
        lookDir = SetLookAt(new(x, y));
        if (lookDir != Turret.NoDirection)
            PlayF2Ani("attack", lookDir.ToString(CultureInfo.InvariantCulture), false, false, 0);
    }

    public void PlayF2Ani(string name, string index, bool isLoop, bool isYoYo, int forceFrameRate) =>
        Turret.Play(f2Ani, name, index, isLoop, isYoYo, forceFrameRate);

    public void setAttackTarget(IAimTarget? soldier) => attackTarget = soldier;

    /// <summary>Attacks the target after a delay in seconds, and repeats the attack when the repeat time is above 0.</summary>
    public void InvokePlayAttack(float time, float repeatTime) => Turret.ScheduleAttacks(this, nameof(PlayAttack), time, repeatTime);

    public void StopAllInvoke()
    {
        CancelInvoke(nameof(PlayAttack));
        lookDir = Turret.NoDirection;
    }

    /// <summary>Returns the world position where the building's projectiles start.</summary>
    public Vector3 getAttackPoint() => Turret.AttackPoint(Transform, lookDir);

    [Callable]
    public void PlayAttack()
    {
        if (attackTarget?.Body is var body && body != null)
            PlayAttackAniLookAt(body.Position.X, body.Position.Y);
    }

    /// <summary>The animation event for the frame of an attack in which the shot leaves.</summary>
    [Callable]
    public void onAttack()
    {
        if (parent?.Lua is { } script && script.Begin("AttackDone", out var call))
            call.Run();
    }

    /// <summary>Queues the "SetTransform" call of the building's script again, in the next frame.</summary>
    [Callable]
    public void setLuaTransform()
    {
        if (parent != null)
            StartTask(NextFrame());

        IEnumerator NextFrame()
        {
            yield return null;
            parent.setLuaTransform();
        }
    }

    /// <param name="state">One of <see cref="eRoleAnimaState"/>.</param>
    [Callable]
    public bool PlayAnimation(int state)
    {
        PlayByStatus(state);
        return true;
    }

    [Callable]
    public void PlayByStatus(int state)
    {
        if (animator == null)
            return;
        animator.SetInt("attack", state == eRoleAnimaState.ATTACK ? 1 : 0);
        animator.SetBool("die", state == eRoleAnimaState.DIE);
        animator.SetBool("win", state == eRoleAnimaState.WIN);
        animator.SetBool("walk", state == eRoleAnimaState.WALK);
        if (state == eRoleAnimaState.ATTACK)
            animator.SetTrigger("tattack");
    }

    [Callable]
    public void StopAnimation(int state)
    {
        if (animator == null)
            return;
        switch (state)
        {
            case eRoleAnimaState.WALK:
                animator.SetBool("walk", false);
                break;
            case eRoleAnimaState.WIN:
                animator.SetBool("win", false);
                break;
            case eRoleAnimaState.DIE:
                animator.SetBool("die", false);
                break;
            case eRoleAnimaState.ATTACK:
                animator.SetInt("attack", 0);
                break;
        }
    }

    protected override void OnEnabled()
    {
        animator = GetComponentInChildren<Animator>();
        f2Ani = GetComponentInChildren<F2Animation>();
    }
}
