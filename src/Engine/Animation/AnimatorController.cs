namespace Engine;

/// <summary>What an animator plays: states, their clips, and the transitions between them. Many animators share one; it is complete before its first use.</summary>
public sealed class AnimatorController : EngineObject
{
    AnimatorGraph? graph;

    public List<AnimatorParameter> Parameters { get; } = [];
    public List<AnimatorLayer> Layers { get; } = [];
    public List<AnimationClip> Clips { get; } = [];

    internal AnimatorGraph Graph => graph ??= new(this);
}

public enum ParameterKind
{
    Int,
    Float,
    Bool,
    Trigger,
}

public sealed record AnimatorParameter(string Name, ParameterKind Kind, float Default = 0);

public sealed class AnimatorLayer
{
    public string Name { get; init; } = "Base Layer";
    public string Start { get; set; } = "";
    public List<AnimatorState> States { get; } = [];

    /// <summary>Transitions that may be taken from every state; into the state itself only by a trigger.</summary>
    public List<AnimatorTransition> FromAny { get; } = [];
}

public sealed class AnimatorState
{
    public string Name { get; init; } = "";
    public AnimationClip? Clip { get; set; }
    public float Speed { get; set; } = 1;
    public List<AnimatorTransition> Transitions { get; } = [];

    /// <summary>The <see cref="StateBehaviour"/>s on this state: "Class", or "Class.field=value" with a value for one authored field.</summary>
    public List<string> Behaviours { get; } = [];
}

public enum ConditionKind
{
    IsTrue,
    IsFalse,
    Equal,
    NotEqual,
    Greater,
    Less,
}

public sealed record AnimatorCondition(string Parameter, ConditionKind Kind, float Value = 0);

public sealed class AnimatorTransition
{
    public string To { get; init; } = "";

    /// <summary>Part of the clip after which the transition may start; negative: at any time.</summary>
    public float ExitTime { get; set; } = -1;

    /// <summary>Seconds of blending.</summary>
    public float Duration { get; set; } = 0.1f;
    public List<AnimatorCondition> Conditions { get; } = [];
}

/// <summary>A controller with names turned into numbers.</summary>
internal sealed class AnimatorGraph
{
    internal sealed record Condition(int Parameter, ConditionKind Kind, float Value);

    internal sealed record Way(State To, float ExitTime, float Duration, Condition[] Conditions, int[] Triggers);

    internal sealed class State(AnimatorState source, string layer, int index)
    {
        public readonly AnimatorState Source = source;
        public readonly int Index = index;
        public readonly int Name = Animator.StringToHash(source.Name);
        public readonly int Path = Animator.StringToHash(layer + "." + source.Name);

        /// <summary>A state without a clip lasts a second.</summary>
        public readonly float Length = source.Clip is { Length: > 0 } clip ? clip.Length : 1;
        public readonly bool Loops = source.Clip?.Loop ?? false;
        public Way[] Ways = [];
    }

    internal sealed record Layer(State[] States, State? Start, Way[] FromAny);

    readonly Dictionary<int, int> parameters = [];

    public AnimatorGraph(AnimatorController controller)
    {
        Defaults = [.. controller.Parameters.Select(p => p.Default)];
        for (int i = 0; i < Defaults.Length; i++)
            parameters[Animator.StringToHash(controller.Parameters[i].Name)] = i;
        int count = 0;
        Layers = [.. controller.Layers.Select(l => Build(controller, l, ref count))];
    }

    public float[] Defaults { get; }
    public Layer[] Layers { get; }

    public int Find(int hash) => parameters.GetValueOrDefault(hash, -1);

    Layer Build(AnimatorController controller, AnimatorLayer layer, ref int count)
    {
        int first = count;
        State[] states = [.. layer.States.Select((s, i) => new State(s, layer.Name, first + i))];
        count += states.Length;
        foreach (var state in states)
            state.Ways = Build(controller, state.Source.Transitions, states);
        return new(
            states,
            Array.Find(states, s => s.Source.Name == layer.Start) ?? states.FirstOrDefault(),
            Build(controller, layer.FromAny, states)
        );
    }

    Way[] Build(AnimatorController controller, List<AnimatorTransition> ways, State[] states)
    {
        var result = new List<Way>();
        foreach (var way in ways)
        {
            if (Array.Find(states, s => s.Source.Name == way.To) is not { } to)
                continue;
            Condition[] conditions =
            [
                .. way.Conditions.Select(c => new Condition(Find(Animator.StringToHash(c.Parameter)), c.Kind, c.Value)),
            ];
            if (conditions.Any(c => c.Parameter < 0))
                continue;
            int[] triggers = [.. conditions.Select(c => c.Parameter).Where(p => controller.Parameters[p].Kind == ParameterKind.Trigger)];
            result.Add(new(to, way.ExitTime, way.Duration, conditions, triggers));
        }
        return [.. result];
    }
}
