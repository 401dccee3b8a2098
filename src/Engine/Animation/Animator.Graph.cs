using static Engine.AnimatorGraph;

namespace Engine;

// The state machine: transitions, blending and the callbacks of state behaviours.
public sealed partial class Animator
{
    /// <summary>The playback state of one layer. Times count in rounds of the clip.</summary>
    sealed class Player
    {
        public State? Now;
        public State? Next;
        public double Time;
        public double NextTime;
        public float Blend;
        public float BlendSeconds;
        public bool LeftAlready;

        /// <summary>The running blend interrupted another blend, and starts from the pose that was reached by then.</summary>
        public bool FromHeldPose;
        public (State State, float Seconds, double Time)? Request;
        public AnimatorStateInfo Info => Now is null ? default : InfoOf(Now, Time);
    }

    /// <summary>What the behaviours of a state hear of.</summary>
    enum Moment
    {
        Enter,
        Fade,
        Exit,
    }

    Player[] players = [];
    StateBehaviour[][]? behaviours;
    Pose? pose;

    StateBehaviour[][] Behaviours =>
        behaviours ??= controller is null
            ? []
            :
            [
                .. controller
                    .Graph.Layers.SelectMany(l => l.States)
                    .Select(s => s.Source.Behaviours.ConvertAll(Make).OfType<StateBehaviour>().ToArray()),
            ];

    protected override void OnEnabled() => AnimationFrame.Add(this);

    protected override void OnDisabled()
    {
        AnimationFrame.Remove(this);
        TellMachineExit();
    }

    internal override void OnHidden()
    {
        base.OnHidden();
        StartAnew();
    }

    /// <summary>Resets the animator to the start state and the default parameters.</summary>
    void StartAnew()
    {
        values = controller is null ? [] : [.. controller.Graph.Defaults];
        players = controller is null ? [] : [.. controller.Graph.Layers.Select(_ => new Player())];
    }

    void LeaveGraph()
    {
        if (IsLive)
            TellMachineExit();
        pose?.GoToRest();
        pose = null;
        behaviours = null;
    }

    /// <summary>
    /// Returns whether the parameters, as they are now, lead into a state with a behaviour of the given class, at once or by way of others. Exit
    /// times only delay that.
    /// </summary>
    [LuaHidden]
    public bool LeadsTo<T>()
        where T : StateBehaviour
    {
        for (int i = 0; i < players.Length; i++)
        {
            var (player, layer) = (players[i], controller!.Graph.Layers[i]);
            if ((player.Request?.State ?? player.Next ?? player.Now ?? layer.Start) is { } from && LeadsTo<T>(layer, from, []))
                return true;
        }
        return false;
    }

    bool LeadsTo<T>(Layer layer, State from, HashSet<State> seen) =>
        seen.Add(from)
        && layer
            .FromAny.Concat(from.Ways)
            .Where(way => IsOpen(way, double.PositiveInfinity))
            .Any(way => Array.Exists(Behaviours[way.To.Index], behaviour => behaviour is T) || LeadsTo<T>(layer, way.To, seen));

    void Request(string name, int layer, float seconds, double start, bool inSeconds = false)
    {
        if (layer >= players.Length || GameObject is not { ActiveInHierarchy: true })
            return;
        int hash = StringToHash(name);
        if (Array.Find(controller!.Graph.Layers[layer].States, s => s.Name == hash || s.Path == hash) is { } state)
            players[layer].Request = (state, seconds, inSeconds ? start / state.Length : start);
    }

    internal void Advance(float dt)
    {
        if (controller is null)
            return;
        var graph = controller.Graph;
        var walked = players;
        // a callback may hide the object or change the controller, which replaces the players and ends this update
        for (int layer = 0; layer < walked.Length; layer++)
        {
            var player = walked[layer];
            if (player.Request is { } wanted)
            {
                player.Request = null;
                Enter(player, layer, wanted.State, wanted.Seconds, wanted.Time);
            }
            else if (player.Now == null && graph.Layers[layer].Start is { } start)
                Enter(player, layer, start, 0, 0);
            if (player.Now == null)
                continue;
            if (ReferenceEquals(players, walked))
                Move(player, layer, dt);
            if (!ReferenceEquals(players, walked))
                return;
            if (FindWay(graph.Layers[layer], player) is not { } way)
                continue;
            foreach (int trigger in way.Triggers)
                values[trigger] = 0;
            Enter(player, layer, way.To, way.Duration, 0);
        }
        if (ReferenceEquals(players, walked))
            Draw();
    }

    void Enter(Player player, int layer, State to, float seconds, double time)
    {
        player.FromHeldPose = player.Next != null;
        if (player.FromHeldPose)
        {
            if (layer == 0)
                pose?.Hold();
            Arrive(player, layer);
        }
        // a state that restarts gets its exit callback before the enter callback; a later exit would seem to end the new round
        player.LeftAlready = ReferenceEquals(player.Now, to);
        if (player.LeftAlready)
            Tell(player, to, player.Time, layer, Moment.Exit);
        player.Next = to;
        player.NextTime = time;
        player.Blend = 0;
        player.BlendSeconds = player.Now == null ? 0 : seconds;
        if (player is { Now: { } old, BlendSeconds: > 0, LeftAlready: false })
            Tell(player, old, player.Time, layer, Moment.Fade);
        Tell(player, to, time, layer, Moment.Enter);
        if (player.BlendSeconds <= 0)
            Arrive(player, layer);
    }

    void Arrive(Player player, int layer)
    {
        var old = player.Now;
        var time = player.Time;
        player.Now = player.Next;
        player.Time = player.NextTime;
        player.Next = null;
        if (old != null && !player.LeftAlready)
            Tell(player, old, time, layer, Moment.Exit);
    }

    void Move(Player player, int layer, float dt)
    {
        // the former round of a state that has restarted is over: its clip only fades, and its events would seem to be the new round's
        bool fadesOnly = player is { Next: not null, LeftAlready: true };
        player.Time = Move(player.Now!, player.Time, dt, raisesEvents: !fadesOnly);
        if (player.Next is not { } next)
            return;
        player.NextTime = Move(next, player.NextTime, dt, raisesEvents: true);
        player.Blend += dt / player.BlendSeconds;
        if (player.Blend >= 1 && ReferenceEquals(player.Next, next))
            Arrive(player, layer);
    }

    double Move(State state, double time, float dt, bool raisesEvents)
    {
        double now = time + dt * state.Source.Speed / state.Length;
        if (raisesEvents)
            state.Source.Clip?.FireEvents(this, time * state.Length, now * state.Length, state.Loops);
        return now;
    }

    /// <summary>
    /// Returns the first transition whose exit time and conditions are met, or null. During a blend, the transitions of the state being
    /// entered are tried.
    /// </summary>
    Way? FindWay(Layer layer, Player player)
    {
        var state = player.Next ?? player.Now!;
        double time = player.Next is null ? player.Time : player.NextTime;
        foreach (var way in layer.FromAny)
            if ((way.Triggers.Length > 0 || !ReferenceEquals(way.To, state)) && IsOpen(way, time))
                return way;
        foreach (var way in state.Ways)
            if (IsOpen(way, time))
                return way;
        return null;
    }

    bool IsOpen(Way way, double time)
    {
        if (way.ExitTime >= 0 && time < way.ExitTime)
            return false;
        foreach (var c in way.Conditions)
        {
            float value = values[c.Parameter];
            bool holds = c.Kind switch
            {
                ConditionKind.IsTrue => value != 0,
                ConditionKind.IsFalse => value == 0,
                ConditionKind.Equal => value == c.Value,
                ConditionKind.NotEqual => value != c.Value,
                ConditionKind.Greater => value > c.Value,
                _ => value < c.Value,
            };
            if (!holds)
                return false;
        }
        return true;
    }

    /// <summary>
    /// Puts all at once into the pose that the behaviour's state has at a time, by default at its end. Whoever hears of a clip's end and takes
    /// the controller away so keeps the clip's last pose, and not that of the last frame. A looping clip has no end.
    /// </summary>
    [LuaHidden]
    public void Show(StateBehaviour of, float normalizedTime = 1)
    {
        int index = Array.FindIndex(Behaviours, own => own.Contains(of));
        if (index < 0 || controller!.Graph.Layers.SelectMany(l => l.States).First(s => s.Index == index) is not { Loops: false } state)
            return;
        var pose = Bound();
        pose.Begin(state.Source.Clip, Seconds(state, normalizedTime));
        pose.Write();
    }

    Pose Bound()
    {
        if (pose is { HasLostJoints: false })
            return pose;
        pose?.GoToRest();
        return pose = new Pose(
            Transform,
            controller!.Graph.Layers.SelectMany(l => l.States).Select(s => s.Source.Clip).OfType<AnimationClip>()
        );
    }

    void Draw()
    {
        var pose = Bound();
        for (int layer = 0; layer < players.Length; layer++)
        {
            var player = players[layer];
            if (player.Now is not { } now)
                continue;
            if (layer > 0)
                pose.Cover(now.Source.Clip, Seconds(now, player.Time));
            else if (player is { Next: not null, FromHeldPose: true })
                pose.BeginWithHeld();
            else
                pose.Begin(now.Source.Clip, Seconds(now, player.Time));
            if (player.Next is { } next && layer == 0)
                pose.Blend(next.Source.Clip, Seconds(next, player.NextTime), player.Blend);
        }
        pose.Write();
    }

    static float Seconds(State state, double time) =>
        (float)((state.Loops ? time - Math.Floor(time) : Math.Clamp(time, 0, 1)) * state.Length);

    static AnimatorStateInfo InfoOf(State s, double time) => new(s.Name, s.Path, (float)time, s.Length, s.Loops);

    void Tell(Player player, State state, double time, int layer, Moment moment)
    {
        if (layer >= players.Length || !ReferenceEquals(players[layer], player))
            return; // a callback has hidden the object or changed the controller
        foreach (var behaviour in Behaviours[state.Index])
        {
            try
            {
                if (moment == Moment.Enter)
                    behaviour.OnStateEnter(this, InfoOf(state, time), layer);
                else if (moment == Moment.Fade)
                    behaviour.OnStateFading(this, InfoOf(state, time), layer);
                else
                    behaviour.OnStateExit(this, InfoOf(state, time), layer);
            }
            catch (Exception e)
            {
                Fail(e, behaviour);
            }
        }
    }

    void TellMachineExit()
    {
        if (behaviours == null)
            return;
        foreach (var own in behaviours)
        foreach (var behaviour in own)
        {
            try
            {
                behaviour.OnMachineExit(this);
            }
            catch (Exception e)
            {
                Fail(e, behaviour);
            }
        }
    }

    void Fail(Exception e, StateBehaviour behaviour) => Failures.Report(this, behaviour.GetType().Name, e);

    StateBehaviour? Make(string text)
    {
        string[] parts = text.Split(['.', '='], 3);
        var known = ComponentRegistry.Find(parts[0]);
        if (known?.Create?.Invoke() is not StateBehaviour made)
        {
            Log.Warning($"'{Name}': there is no state behaviour '{parts[0]}'");
            return null;
        }
        if (parts.Length == 1)
            return made;
        if (parts.Length == 3 && known.FindField(parts[1]) is { } field && ValueReader.TryRead(field.Type, parts[2], out var value))
            field.Set(made, value);
        else
            Log.Warning($"'{Name}': {text} fills no field");
        return made;
    }
}
