using System.Collections;
using Engine;

namespace Walks;

/// <summary>Plays the commands of a walk, one after another. The first that fails, or an undeclared error, ends it with a picture.</summary>
sealed class Walker
{
    readonly List<Command> commands;
    readonly ErrorWatch watch;
    readonly Eyes eyes;
    readonly Dictionary<string, Func<Command, IEnumerator>> verbs;
    Command? current;
    string? fault;

    public Walker(List<Command> commands, Home home, ErrorWatch watch, Eyes eyes, int seed)
    {
        this.commands = commands;
        this.watch = watch;
        this.eyes = eyes;
        var hands = new Hands();
        var census = new Census();
        verbs = new()
        {
            ["tap"] = hands.Tap,
            ["hold"] = hands.Hold,
            ["drag"] = hands.Drag,
            ["press"] = hands.Press,
            ["move"] = hands.Move,
            ["release"] = hands.Release,
            ["wheel"] = hands.Wheel,
            ["pinch"] = hands.Pinch,
            ["type"] = hands.Type,
            ["key"] = Hands.PressKey,
            ["focus"] = Hands.Focus,
            ["romp"] = new Romp(hands, seed).Play,

            ["wait"] = Checks.Appears,
            ["gone"] = Checks.Disappears,
            ["text"] = Checks.Reads,
            ["expect"] = Checks.Holds,
            ["census"] = census.Take,
            ["steady"] = census.Compare,

            ["colour"] = eyes.Colour,
            ["moves"] = Eyes.Moves,
            ["still"] = Eyes.Still,
            ["shot"] = c => eyes.Shoot(c[0]),
            ["strip"] = eyes.Strip,

            ["pause"] = c => Patience.Pause(c.Number(0, 1)),
            ["do"] = AtOnce(c => Checks.RunLua(c.Text)),
            ["server"] = AtOnce(c => home.Switch(string.Join(' ', c.Words))),
            ["allow"] = AtOnce(c => watch.Allow(c[0])),
            ["packaged"] = AtOnce(RequireFirst),
            ["developer"] = AtOnce(RequireFirst),
        };
        if (commands.Find(c => !verbs.ContainsKey(c.Name)) is { } unknown)
            throw new WalkFailure($"{unknown}: there is no such command");
    }

    public void Begin()
    {
        var host = new GameObject("Walker");
        GameObject.DontDestroyOnLoad(host);
        host.AddComponent<TaskHost>().StartTask(Run(), TaskLife.UntilDestroyed);
    }

    /// <summary>After the game has ended: returns where and why the walk failed, or null.</summary>
    public string? Verdict()
    {
        if (fault != null)
            return $"{current}: {fault}";
        if (current != null)
            return $"{current}: the game ended";
        return watch.Complaint() is { } complaint ? "the end: " + complaint : null;
    }

    IEnumerator Run()
    {
        // nested steps are unwound here: the engine would log a failure in one of them and go on
        var steps = new Stack<IEnumerator>([PlayAll()]);
        while (steps.Count > 0 && fault == null)
        {
            if (!TryMoveNext(steps.Peek()))
                steps.Pop();
            else if (steps.Peek().Current is IEnumerator inner)
                steps.Push(inner);
            else
            {
                yield return steps.Peek().Current;
                fault = watch.Complaint();
            }
        }
        if (fault != null)
            yield return eyes.Shoot("failed");
        World.Quit();
    }

    IEnumerator PlayAll()
    {
        foreach (var command in commands)
        {
            current = command;
            Console.WriteLine($"{Time.UnscaledNow, 6:0.00}  {command}");
            yield return verbs[command.Name](command);
        }
        current = null;
    }

    bool TryMoveNext(IEnumerator step)
    {
        try
        {
            return step.MoveNext();
        }
        catch (Exception e)
        {
            fault = e is WalkFailure or FormatException or Scripting.LuaException ? e.Message : e.ToString();
            return false;
        }
    }

    void RequireFirst(Command command)
    {
        if (!ReferenceEquals(command, commands[0]))
            throw new WalkFailure("it has to be the first command");
    }

    static Func<Command, IEnumerator> AtOnce(Action<Command> action) =>
        command =>
        {
            action(command);
            return Patience.Frames(0);
        };

    sealed class TaskHost : Component;
}
