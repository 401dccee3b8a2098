using System.Collections;
using System.Numerics;
using ContentBuilder;
using Engine;

namespace Walks;

/// <summary>Plays the commands of a walk, one after another; the first that fails ends it with a picture.</summary>
sealed class Walker : Component
{
    const float Patience = 5;

    Home home = null!;
    ErrorWatch watch = null!;
    string? shots;
    readonly Palette palette = Palette.Read("content/palette.txt");

    /// <summary>Null while it runs and when it went well.</summary>
    public static string? Fault { get; private set; }

    public static void Begin(List<Command> commands, Home home, ErrorWatch watch, string? shots)
    {
        var o = new GameObject("Walker");
        GameObject.DontDestroyOnLoad(o);
        var walker = o.AddComponent<Walker>();
        (walker.home, walker.shots) = (home, shots);
        walker.watch = watch;
        walker.StartTask(walker.Run(commands), TaskLife.UntilDestroyed);
    }

    IEnumerator Run(List<Command> commands)
    {
        foreach (var command in commands)
        {
            Console.WriteLine($"{Time.RealNow, 6:0.0}  {command}");
            var step = StartTask(Play(command), TaskLife.UntilDestroyed);
            yield return step;
            if (step.Error != null)
                Fault = $"{command}: {step.Error.Message}";
            if (watch.Complaint() is { } complaint)
                Fault = $"{command}: {complaint}";
            if (Fault == null)
                continue;
            yield return Shoot("failed");
            break;
        }
        World.Quit();
    }

    IEnumerator Play(Command c)
    {
        switch (c.Name)
        {
            case "wait":
                return Until(c, () => Places.Object(c[0]!) != null, Seconds(c[1], Patience));
            case "tap":
                return Tap(c, c[0]!);
            case "drag":
                return Drag(c);
            case "type":
                return Type(c);
            case "expect":
                return Until(c, () => Holds(c[0]!), Seconds(c[1], 0));
            case "colour":
                return Colour(c);
            case "moves":
                return Compare(c, true);
            case "still":
                return Compare(c, false);
            case "shot":
                return Shoot(c[0]!);
            case "server":
                return Tell(string.Join(' ', c.Words));
            case "allow":
                watch.Allow(c[0]!);
                return Pause(0);
            case "pause":
                return Pause(Seconds(c[0], 1));
            default:
                throw new InvalidOperationException("no such command");
        }
    }

    static float Seconds(string? word, float fallback) => word == null ? fallback : float.Parse(word);

    IEnumerator Until(Command c, Func<bool> condition, float seconds)
    {
        float end = Time.RealNow + seconds;
        while (!condition())
        {
            if (Time.RealNow > end)
            {
                Fault = $"{c}: not within {seconds} s";
                yield break;
            }
            yield return null;
        }
    }

    static bool Holds(string expression) => LuaManager.Instance?.luaState?.Run("return " + expression) is [true, ..];

    static IEnumerator Pause(float seconds)
    {
        yield return Wait.RealSeconds(seconds);
    }

    IEnumerator Tap(Command c, string path)
    {
        Vector2? place = null;
        yield return Until(c, () => (place = Places.OnScreen(path)) != null, Patience);
        if (place is not { } p)
            yield break;
        PushedInput.Move(p);
        yield return null;
        PushedInput.Button(p, true);
        yield return null;
        yield return null;
        PushedInput.Button(p, false);
        yield return null;
        yield return null;
    }

    /// <summary>drag PATH by DX,DY [SECONDS]: right and up are positive.</summary>
    IEnumerator Drag(Command c)
    {
        if (Places.OnScreen(c[0]!) is not { } from)
            throw new InvalidOperationException("there is no such place");
        float[] by = c[2]!.Split(',').Select(float.Parse).ToArray();
        int steps = Math.Max(4, (int)(Seconds(c[3], 0.3f) * 30));
        PushedInput.Move(from);
        yield return null;
        PushedInput.Button(from, true);
        for (int i = 1; i <= steps; i++)
        {
            yield return null;
            PushedInput.Move(from + new Vector2(by[0], by[1]) * i / steps);
        }
        PushedInput.Button(from + new Vector2(by[0], by[1]), false);
        yield return null;
        yield return null;
    }

    IEnumerator Type(Command c)
    {
        yield return Tap(c, c[0]!);
        PushedInput.Type(c[1]!);
        yield return null;
        yield return null;
    }

    /// <summary>The average of 9 x 9 pixels, 12 steps a channel off at most.</summary>
    IEnumerator Colour(Command c)
    {
        var wanted = palette[c[1]!];
        float end = Time.RealNow + Patience;
        while (true)
        {
            yield return Wait.EndOfFrame;
            if (Places.OnScreen(c[0]!) is { } p)
            {
                var got = Average(p);
                if (Math.Abs(got.X - wanted.Red) <= 12 && Math.Abs(got.Y - wanted.Green) <= 12 && Math.Abs(got.Z - wanted.Blue) <= 12)
                    yield break;
                if (Time.RealNow > end)
                {
                    Fault = $"{c}: the colour there is {got.X:0},{got.Y:0},{got.Z:0}";
                    yield break;
                }
            }
            else if (Time.RealNow > end)
            {
                Fault = $"{c}: there is no such place";
                yield break;
            }
            yield return null;
        }
    }

    static Vector3 Average(Vector2 place)
    {
        byte[] pixels = Read(place, 9);
        var sum = Vector3.Zero;
        for (int i = 0; i < pixels.Length; i += 4)
            sum += new Vector3(pixels[i], pixels[i + 1], pixels[i + 2]);
        return sum / (pixels.Length / 4);
    }

    static byte[] Read(Vector2 center, int size)
    {
        var screen = ScreenEffects.CaptureScreen();
        int x = Math.Clamp((int)center.X - size / 2, 0, screen.Width - size),
            y = Math.Clamp((int)center.Y - size / 2, 0, screen.Height - size);
        byte[] pixels = screen.GetPixels(x, y, size, size);
        Destroy(screen);
        return pixels;
    }

    IEnumerator Compare(Command c, bool moves)
    {
        if (Places.OnScreen(c[0]!) is not { } place)
            throw new InvalidOperationException("there is no such place");
        yield return Wait.EndOfFrame;
        byte[] first = Read(place, 120);
        float end = Time.RealNow + Seconds(c[1], moves ? Patience : 0.5f);
        while (Time.RealNow < end)
        {
            yield return Wait.RealSeconds(0.2f);
            yield return Wait.EndOfFrame;
            byte[] now = Read(place, 120);
            int changed = 0;
            for (int i = 0; i < now.Length; i++)
                if (Math.Abs(now[i] - first[i]) > 24)
                    changed++;
            if (changed <= 60)
                continue;
            if (!moves)
                Fault = $"{c}: it moved";
            yield break;
        }
        if (moves)
            Fault = $"{c}: nothing moved";
    }

    IEnumerator Shoot(string name)
    {
        if (shots == null)
            yield break;
        yield return Wait.EndOfFrame;
        Directory.CreateDirectory(shots);
        File.WriteAllBytes(Path.Combine(shots, name + ".png"), ScreenEffects.CaptureWindow().EncodePng());
    }

    IEnumerator Tell(string line)
    {
        string answer = home.Web.Switch(line);
        if (answer != "ok")
            throw new InvalidOperationException(answer);
        yield return null;
    }
}
