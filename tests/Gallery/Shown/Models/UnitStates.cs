/*
 * Shows the animator's states on a wall of equal figures, each frozen in a telling pose. Show
 * places one figure for each entry of the table, asks each for its state through the entry's
 * action, and stops its animator after the entry's seconds.
 */
using System.Collections;
using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class UnitStates : ModelScene
{
    const int Columns = 5;

    /// <summary>The states that are shown, each with how the game asks for it and the seconds until its most telling pose.</summary>
    static readonly (string State, Action<BindPoint> Ask, float Seconds)[] states =
    [
        ("fightidle", _ => { }, 0.5f),
        ("walk", rig => rig.towalk(true), 0.45f),
        ("run_skill", RunToSkill, 0.35f),
        ("attack1", rig => rig.attack(1), 0.42f),
        ("attack2", rig => rig.attack(2), 0.42f),
        ("skill1", rig => rig.skill(1), 0.6f),
        ("skill2", rig => rig.skill(2), 0.85f),
        ("hurt", rig => rig.hurt(), 0.15f),
        ("stun", rig => rig.GetComponent<Animator>()!.SetBool("stun", true), 0.5f),
        ("die", rig => rig.die(), 1.1f),
        ("win", rig => rig.win(), 0.45f),
        ("pose", rig => rig.pose(), 0.6f),
        ("qima", rig => rig.qimaIdle(), 0.5f),
        ("relax", rig => rig.relax(), 0.9f),
        ("show", rig => rig.skillshow(), 1),
    ];

    public override string Name => "states";
    public override string Shows => "the states of the people's animator, asked for through the rig";
    public override float SettleTime => 3;

    protected override IEnumerator Show()
    {
        LookAtWall(10.8f);
        // ToList creates the figures now and once; a lazy query would spawn new ones each time it
        // is read.
        var rigs = states.Select((_, i) => Armed(0, Cell(i), 125)).ToList();
        // Gives the animators time to start before they are asked for a state.
        yield return Wait.Seconds(0.1f);
        foreach (var (i, state) in states.Index())
        {
            var animator = rigs[i].GetComponent<Animator>()!;
            state.Ask(rigs[i]);
            // Speed 0 holds the pose that the animator has reached.
            Tween.Call(state.Seconds, () => animator.Speed = 0).Owner(animator);
            Caption(state.State, Cell(i));
        }
    }

    /// <summary>
    /// This state needs both the walk and a skill number in the animator.
    /// </summary>
    static void RunToSkill(BindPoint rig)
    {
        rig.towalk(true);
        rig.GetComponent<Animator>()!.SetInt("skill", 1);
    }

    /// <summary>
    /// Fifteen states fill three rows of five; number 7 is column 2 of row 1, at x = 0 and y =
    /// -1.1.
    /// </summary>
    static Vector3 Cell(int i) => new((i % Columns - 2) * 3.4f, 2.5f - i / Columns * 3.6f, 0);
}
