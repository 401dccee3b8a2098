/*
 * Plays a list of commands as nested coroutines and remembers what went wrong. The constructor
 * ties each command name to its usage and its action, and checks the words of the whole list, so a
 * walk that cannot be read throws before anything is played. Begin hands Run to a TaskHost; Run
 * drives PlayAll and the steps it yields until they end or a fault is set, then quits the game.
 * Verdict reads what this leaves behind in current and fault.
 */
using System.Collections;
using Engine;

namespace Walks;

/// <summary>
/// Plays the commands of a walk, one after another. The first that fails, or an undeclared error, ends it with a picture.
/// </summary>
sealed class Walker
{
    readonly List<Command> commands;
    readonly ErrorWatch watch;
    readonly Eyes eyes;
    readonly Dictionary<string, Verb> verbs;
    /// <summary>
    /// Null before the first command and after the last. A failure leaves it in place, so that
    /// Verdict can name the command.
    /// </summary>
    Command? current;
    string? fault;

    public Walker(List<Command> commands, Home home, ErrorWatch watch, Eyes eyes, Hands hands, int seed)
    {
        this.commands = commands;
        this.watch = watch;
        this.eyes = eyes;
        var romp = new Romp(hands, seed);
        var census = new Census();
        verbs = new()
        {
            ["tap"] = new("PLACE [BUTTON]", hands.Tap),
            ["hold"] = new("PLACE S [BUTTON]", hands.Hold),
            ["drag"] = new("PLACE by|to WHERE [S] [rest S] [BUTTON]", hands.Drag),
            ["press"] = new("PLACE [BUTTON]", hands.Press),
            ["move"] = new("by|to WHERE [S]", hands.Move),
            ["release"] = new("", hands.Release),
            ["wheel"] = new("PLACE N", hands.Wheel),
            ["touch"] = new("N PLACE", hands.Touch),
            ["slide"] = new("N by|to WHERE [S]", hands.Slide),
            ["lift"] = new("[N…]", hands.Lift),
            ["pinch"] = new("PLACE N N [S]", hands.Pinch),
            ["type"] = new("PLACE TEXT", hands.Type),
            ["key"] = new("NAME [S]", Hands.PressKey),
            ["focus"] = new("on|off", Hands.Focus),
            ["romp"] = new("N [PLACE…]", romp.Play),
            ["fumble"] = new("N [PLACE…]", romp.Fumble),

            ["wait"] = new("PLACE [S]", Checks.Appears),
            ["gone"] = new("PLACE [S]", Checks.Disappears),
            ["text"] = new("PLACE TEXT [S]", Checks.Reads),
            ["expect"] = new("LUA…", Checks.Holds),
            ["census"] = new("", census.Take),
            ["steady"] = new("[N]", census.Compare),

            ["colour"] = new("PLACE NAME [S]", eyes.Colour),
            ["moves"] = new("PLACE [S]", Eyes.Moves),
            ["still"] = new("PLACE [S]", Eyes.Still),
            ["shot"] = new("NAME", c => eyes.Shoot(c[0])),
            ["strip"] = new("NAME S [N] [PLACE]", eyes.Strip),

            ["pause"] = new("[S]", c => Patience.Pause(c.Number(0, 1))),
            ["do"] = new("LUA…", AtOnce(c => Checks.RunLua(c.Text))),
            ["server"] = new("SWITCH…", AtOnce(c => home.Switch(string.Join(' ', c.Words)))),
            ["install"] = new("N", AtOnce(c => Home.Install((int)c.Number(0)))),
            ["allow"] = new("TEXT", AtOnce(c => watch.Allow(c[0]))),
            ["slips"] = new("", AtOnce(_ => Slips.Begin())),
            ["network"] = new("local|carrier|none", AtOnce(c => Device.Network = Enum.Parse<NetworkKind>(c[0], ignoreCase: true))),
            ["packaged"] = new("", AtOnce(RequireInOpening)),
            ["developer"] = new("", AtOnce(RequireInOpening)),
        };
        // Comes last because the check looks names up in the finished table.
        commands.ForEach(CheckWords);
    }

    public void Begin() => TaskHost.Run("Walker", Run());

    /// <summary>Returns where and why the walk failed, or null. Call it after the game has ended.</summary>
    public string? Verdict()
    {
        if (fault != null)
            return $"{current}: {fault}";
        // PlayAll clears current once all commands are through, so a command still standing here
        // was cut short.
        if (current != null)
            return $"{current}: the game ended";
        // Run looks for errors after each wait of the engine; this catches those that came after
        // its last look.
        return watch.Complaint() is { } complaint ? "the end: " + complaint : null;
    }

    void CheckWords(Command command)
    {
        if (!verbs.TryGetValue(command.Name, out var verb))
            throw new WalkFailure($"{command}: there is no such command");
        verb.Form.Check(command);
        // the places that a romp spares need not exist, so a command that slipped in among them would go unnoticed
        if (
            command.Name is "romp" or "fumble"
            && Array.Find(command.Words, word => verbs.ContainsKey(word) || Script.HasSteps(word)) is { } lost
        )
            throw Form.Unread(command, lost);
    }

    IEnumerator Run()
    {
        // nested steps are unwound here: the engine would log a failure in one of them and go on
        var steps = new Stack<IEnumerator>([PlayAll()]);
        // For example, PlayAll yields the steps of a tap: they are pushed, advanced until they
        // end, and popped, and then PlayAll moves on to the next command.
        while (steps.Count > 0 && fault == null)
        {
            if (!TryMoveNext(steps.Peek()))
                steps.Pop();
            else if (steps.Peek().Current is IEnumerator inner)
                steps.Push(inner);
            else
            {
                // What is not an enumerator is for the engine to wait on. Errors that came up
                // meanwhile are picked up as soon as it resumes this method.
                yield return steps.Peek().Current;
                fault = watch.Complaint();
            }
        }
        // The loop is over, so the engine runs these steps itself, and a failure in them does not
        // replace the fault.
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
            // Play is called within PlayAll's own MoveNext, so an exception from an action that
            // runs at once also ends up in TryMoveNext.
            yield return verbs[command.Name].Play(command);
        }
        current = null;
    }

    bool TryMoveNext(IEnumerator step)
    {
        // A method of its own, since C# allows no yield return inside a try block that has a
        // catch.
        try
        {
            return step.MoveNext();
        }
        catch (Exception e)
        {
            // Expected kinds of failure show their message alone; others come with type and stack
            // trace.
            fault = e is WalkFailure or FormatException or Scripting.LuaException ? e.Message : e.ToString();
            return false;
        }
    }

    void RequireInOpening(Command command)
    {
        if (!Script.Opening(commands).Contains(command))
            throw new WalkFailure($"{command.Name} belongs at the beginning of the walk");
    }

    static Func<Command, IEnumerator> AtOnce(Action<Command> action) =>
        command =>
        {
            // Runs when the steps are asked for, not when they are played.
            action(command);
            return Patience.Frames(0);
        };

    /// <summary>
    /// Pairs the form that CheckWords holds a command against with the function that makes its
    /// steps.
    /// </summary>
    sealed class Verb(string usage, Func<Command, IEnumerator> play)
    {
        public Form Form { get; } = new(usage);

        public IEnumerator Play(Command command) => play(command);
    }
}
