using kq.evt;
using kq.model;

namespace kq.battlescene;

// Moves at a speed, as the scripts report them. Positions come in thousandths of a world unit.
public partial class PVEScene
{
    const float THOUSANDTHS = 1000;

    /// <summary>The one skill whose move carries its caster along.</summary>
    const int DASH_SKILL = 1700005;

    /// <summary>How far beyond the given position the heroes walk when they leave the field.</summary>
    const float WALK_OUT_DISTANCE = 12;
    const float DEPTH_STEP = 0.05f;

    /// <summary>True when the last move began while a super main skill was being released.</summary>
    bool movedInSuperSkill;

    /// <summary>The own heroes that are still walking out.</summary>
    HashSet<Role> walkingOut = [];

    enum MoveFlag
    {
        Begin = 0,
        Correct = 1,
        Stop = 2,
        End = 3,
    }

    enum MoveKind
    {
        Skill = 1,
        KnockBack = 2,
        Jump = 5,
        KnockUp = 6,
        Pulled = 7,
        Pushed = 8,
    }

    public override void OnUnitMove(uint unitID, int flag, int moveType, float endx, float endy, float speed, float time, int skillId)
    {
        if (GetRoleById(unitID)?.ctrl is not { } ctrl)
            return;
        var target = new Vector2(endx, endy) / THOUSANDTHS;
        var here = Ground.Below(ctrl.parent.Position);
        switch ((MoveFlag)flag, (MoveKind)moveType)
        {
            case (MoveFlag.End, _) when ctrl.parent.isPushed && ctrl.parent.motion.LastWasTimed:
                break; // the script has sent the hero elsewhere since: the end of that push comes late
            case (MoveFlag.Begin, var kind):
                BeginMove(ctrl, kind, target, speed / THOUSANDTHS, time, skillId);
                ctrl.parent.isPushed = kind is MoveKind.KnockBack or MoveKind.KnockUp or MoveKind.Jump && !ctrl.parent.motion.LastWasTimed;
                movedInSuperSkill = m_bSuperSkilling;
                break;
            case (MoveFlag.Correct, _) when !Ground.SamePoint(Ground.Point(target), here):
                ctrl.MoveToPos(target, speed / THOUSANDTHS, turns: true);
                break;
            case (MoveFlag.Stop, _) or (MoveFlag.End, MoveKind.Jump):
                ctrl.StopAt(target);
                break;
            case (MoveFlag.End, MoveKind.KnockBack):
                ctrl.StopAt(target, Ground.Normalized(new Vector3(here.X - target.X, 0, target.Y - here.Z))); // looking at whoever has pushed it
                break;
        }
    }

    /// <summary>
    /// Lets the living own heroes walk off the field and vanish. An event is broadcast when the last one has gone, or has been kept from it.
    /// </summary>
    /// <param name="speed">The speed in world units a second, not in thousandths.</param>
    public override void MoveRolesToPos(float pos, float speed)
    {
        HashSet<Role> walkers =
        [
            .. GetRoleListByType(battleSide.SELF).Where(role => role is { isDead: false, cfg.tp: not 6, ctrl: not null }),
        ];
        walkingOut = walkers;
        foreach (var role in walkers.ToArray())
        {
            var target = new Vector2(pos / THOUSANDTHS + WALK_OUT_DISTANCE, role.Position.Z);
            role.ctrl!.Move(target, speed, isWalk: true, turns: true, hasLeft => OnWalkedOut(walkers, role, hasLeft));
        }
    }

    void BeginMove(RoleCtrl ctrl, MoveKind kind, Vector2 target, float speed, float time, int skillId)
    {
        var shown = SuperCopyOf(ctrl.uinfo.unitID)?.ctrl ?? ctrl;
        switch (kind)
        {
            case MoveKind.Skill:
                ctrl.LookAtPos(Ground.Point(target));
                if (skillId == DASH_SKILL)
                    ctrl.SkillMove(target, speed, skillId);
                break;
            case MoveKind.KnockUp:
                if (!m_bSuperSkilling || !movedInSuperSkill) // a super skill knocks a hero up only once
                    shown.Fly(time / 2000, speed);
                break;
            case MoveKind.Pulled:
                shown.Move(target, speed, isWalk: false);
                break;
            case MoveKind.Pushed:
                ctrl.Move(target, speed, isWalk: false);
                break;
            case MoveKind.KnockBack:
                ctrl.Move(target, speed, isWalk: false, turns: true);
                break;
            default:
                ctrl.MoveToPos(target, speed, turns: true);
                break;
        }
    }

    /// <param name="walkers">Those of this hero's walk-out who are still on their way. A later walk-out takes the place of an earlier one.</param>
    /// <param name="hasLeft">False when the hero was kept from leaving: it stays.</param>
    void OnWalkedOut(HashSet<Role> walkers, Role role, bool hasLeft)
    {
        if (hasLeft)
            role.Show(false);
        if (walkers.Remove(role) && walkers.Count == 0 && walkers == walkingOut)
            Messenger.Broadcast(BattleEventType.BATTLE_MOVE_USERS_END);
    }

    /// <summary>Moves a hero by at most <see cref="DEPTH_STEP"/> towards the depth that the event names.</summary>
    void OnAdjustDepth(LuaTableRef adjustment)
    {
        using var table = adjustment;
        if (GetRoleById(table.ReadUInt("unitID"))?.GetBody() is not { } body)
            return;
        var position = body.Position;
        float depth = table.ReadInt("OffsetY") / THOUSANDTHS;
        body.Position = position with { Z = Math.Clamp(depth, position.Z - DEPTH_STEP, position.Z + DEPTH_STEP) };
    }
}
