/*
 * Turns the authored layers, states and transitions into linked objects that Animator can step
 * through without looking up names. The constructor first registers the parameters, then builds
 * the layers, because the conditions of their transitions are resolved through Find. A parameter's
 * index serves the defaults, the conditions and the animator's own value array alike. The graph
 * holds no playback state, so animators with the same controller share it.
 */
namespace Engine;

/// <summary>An <see cref="AnimatorController"/> prepared for playing: names are resolved to hashes and indices.</summary>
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

        /// <summary>The length in seconds; 1 for a state without a clip.</summary>
        public readonly float Length = source.Clip is { Length: > 0 } clip ? clip.Length : 1;
        public readonly bool Loops = source.Clip?.Loop ?? false;
        public Way[] Ways = [];
    }

    internal sealed record Layer(State[] States, State? Start, Way[] FromAny);

    readonly Dictionary<int, int> parameters = [];

    public AnimatorGraph(AnimatorController controller)
    {
        Defaults = [.. controller.Parameters.Select(p => p.Default)];
        // If two names have the same hash, the later parameter takes the entry.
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
        // Indices run on through the layers: after a layer of 3 states, the next one begins at 3.
        // Animator finds a state's behaviours by this index in a list of the same order.
        int first = count;
        State[] states = [.. layer.States.Select((s, i) => new State(s, layer.Name, first + i))];
        count += states.Length;
        // Transitions come second, as they point to State objects and may lead in circles.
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
            // A condition on an unknown parameter drops the whole transition; without the
            // condition it would open too easily.
            if (conditions.Any(c => c.Parameter < 0))
                continue;
            int[] triggers = [.. conditions.Select(c => c.Parameter).Where(p => controller.Parameters[p].Kind == ParameterKind.Trigger)];
            result.Add(new(to, way.ExitTime, way.Duration, conditions, triggers));
        }
        return [.. result];
    }
}
