using kq.battlescene;
using kq.model;

namespace kq;

/// <summary>What heroes, formations and single soldiers have in common. Positions are world units, with x and z on the ground.</summary>
public interface IUnitBase
{
    t_BattleUnit_Client unitInfo { get; set; }
    Vector3 Position { get; set; }
    Quaternion Rotation { get; set; }
    Vector3 Scale { get; set; }
    battleSide roleType { get; set; }

    /// <summary>1 on the own side, -1 on the enemy's; the home facing is a yaw of 90 degrees times this.</summary>
    int originalDir { get; set; }

    void LookAt(Vector3 dir);

    /// <param name="eStatus">One of <see cref="eRoleAnimaState"/>.</param>
    bool PlayAnimation(int eStatus);

    /// <summary>Does nothing, for scripts that still call it: the time scale carries the battle's speed.</summary>
    void SetAnimationSpeed(float speed);

    /// <summary>Returns to the facing that the last <see cref="LookAt"/> saved.</summary>
    void restLookAt();

    /// <summary>Moves to the ground point (x, y) in <paramref name="tm"/> seconds of the animation clock.</summary>
    /// <param name="tp">The kind of curve.</param>
    /// <param name="changedir">Turns the unit along the move.</param>
    /// <param name="resetDir">Turns the unit back at the end.</param>
    void MoveRole(int tp, float x, float y, float tm, bool changedir, float height, bool resetDir, float _delay, Action? _func);

    /// <summary>The attack move of a formation.</summary>
    void AttackMoveRole(int tp, float x, float y, float tm, bool changedir, float height, bool resetDir, float _delay);

    void WalkToPos(float x, float y, float tm);

    void StopMove();

    /// <summary>Returns the anchor for an effect, by the effect table's bind text.</summary>
    Transform? showPos(string name);

    /// <summary>Returns the further weapon points for a bind text.</summary>
    GameObject?[]? getOtherWeapon(string name);

    /// <summary>Hit points and head count of a formation have changed.</summary>
    void OnHpChange(uint newHp, uint newCnt);

    /// <summary>Gives back the model and the weapons.</summary>
    void Dispose();

    float AnimatorSpeed { get; set; }

    BindPoint? bp { get; }

    /// <summary>Draws the unit below (true) or above the battle's darkening overlay.</summary>
    void ToGray(bool isTure);

    /// <summary>Notes the step of the skill action that the unit is in, from 0 (start) to 7 (end).</summary>
    void SetSkillAction(int action);

    /// <summary>Called when the unit has moved back after a skill.</summary>
    void OnTriggerAnim();

    /// <summary>Puts the unit back into its state at the battle's start.</summary>
    void Reset();
}
