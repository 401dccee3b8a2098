/*
 * Shows seven soldiers that share one animator controller, each brought into a different state.
 * Build gives a soldier a label and a button, and the button and a timer call the same Switch.
 * StateName then writes what the animator really plays, so a transition that fails shows in the
 * picture.
 */
using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

/// <summary>One soldier for each state of an animator that is read from its files. A button goes to the state and back.</summary>
sealed class Animators : GalleryScene
{
    /// <summary>
    /// State serves as the button's text, the animator's parameter and the name that StateName
    /// looks for, so it has to match the controller. Once chooses a trigger instead of a bool.
    /// </summary>
    static readonly (string State, bool Once)[] states =
    [
        ("idle", false),
        ("walk", false),
        ("attack", true),
        ("hurt", true),
        ("stun", false),
        ("win", false),
        ("die", false),
    ];

    public override string Name => "animator";
    public override string Shows => "an animator with all its states";
    /// <summary>
    /// Comes after both delays in Build. One-time states begin at 0.6 seconds, so the picture finds
    /// them about 0.4 seconds in.
    /// </summary>
    public override float SettleTime => 1.02f;

    public override void Build()
    {
        var root = Open();
        root.GameObject.GetComponent<Canvas>()!.Camera!.Transform.Position = new(0, 0, -20);
        Box(root, "Back", 20, 90, 1098, 420, Paper);
        var graph = Assets.BuiltIn<AnimatorController>("people");
        for (int i = 0; i < states.Length; i++)
        {
            var (state, once) = states[i];
            // Soldiers stand 1.56 apart, from -4.7 to 4.66, in step with the 156 between labels
            // and buttons.
            var soldier = Clay.Soldier(i % 2 == 0 ? Red : new(0.36f, 0.37f, 0.53f), new(-4.7f + i * 1.56f, -1.15f, 0));
            soldier.Transform.LocalScale = new(1.25f);
            soldier.Transform.LocalEulerAngles = new(-8, 145, 0);
            foreach (var part in soldier.GetComponentsInChildren<Renderer>())
                part.SortingOrder = 1;
            var animator = soldier.AddComponent<Animator>();
            animator.Controller = graph;
            var name = Label(root, "", 20 + i * 156, 455, 156, 40, 20, alignment: TextAlignment.MiddleCenter);
            name.GameObject.AddComponent<StateName>().Begin(animator, name);
            Button(root, state, 28 + i * 156, 540, 140, 54, i == 0 ? Gold : null).OnClick.AddListener(Switch);
            // The first soldier needs no call, as he stays idle.
            if (i > 0)
                soldier.AddComponent<Later>().Begin(once ? 0.6f : 0.1f, Switch);

            // Captures the state and animator of this pass of the loop. A second call turns a bool
            // off again, while a trigger is simply set anew.
            void Switch()
            {
                if (once)
                    animator.SetTrigger(state);
                else
                    animator.SetBool(state, !animator.GetBool(state));
            }
        }
    }

    /// <summary>
    /// Begin has to be called before the first update, because both fields are null until then.
    /// </summary>
    sealed class StateName : Component
    {
        Animator animator = null!;
        Text text = null!;

        public void Begin(Animator animator, Text text)
        {
            this.animator = animator;
            this.text = text;
        }

        /// <summary>
        /// If no listed state is playing, the default entry has a null State and the label is
        /// emptied.
        /// </summary>
        protected override void OnUpdate() => text.text = states.FirstOrDefault(s => animator.CurrentState().IsName(s.State)).State ?? "";
    }

    sealed class Later : Component
    {
        public void Begin(float seconds, Action call) => Tween.Call(seconds, call).Owner(this);
    }
}
