using System.Collections;
using System.Numerics;
using Engine;

namespace Walks;

/// <summary>Random input, to find what no planned walk does. The same seed gives the same steps.</summary>
sealed class Romp(Hands hands, int seed)
{
    /// <summary>Pixels around a spared place that are spared too.</summary>
    static readonly Vector2 Berth = new(90, 50);

    readonly Random random = new(seed);

    /// <summary>romp STEPS [PLACE...]: taps, drags, wheel turns and pinches anywhere but at these places.</summary>
    public IEnumerator Play(Command c)
    {
        for (int step = 0; step < c.Number(0); step++)
        {
            string at = Spot(c.Words[1..]);
            yield return random.Next(20) switch
            {
                < 10 => hands.Tap(With(at)),
                < 11 => hands.Hold(With(at, Between(0.3f, 1.2f))),
                < 16 => hands.Drag(With(at, "by", Offset(), Between(0.1f, 0.4f), "rest", random.Next(4) == 0 ? "0.3" : "0")),
                < 19 => hands.Wheel(With(at, $"{random.Next(-6, 7)}")),
                _ => hands.Pinch(With(at, Between(40, 500), Between(40, 500), "0.2")),
            };
        }

        Command With(params string[] words) => c with { Words = words };
    }

    /// <summary>
    /// fumble HANDFULS [PLACE...]: each time two to five fingers come down anywhere but at these places, wander about and are lifted, in any
    /// order; now and then the window loses the focus meanwhile. No finger may be left over.
    /// </summary>
    public IEnumerator Fumble(Command c)
    {
        for (int handful = 0; handful < c.Number(0); handful++)
        {
            int[] fingers = [.. Enumerable.Range(0, random.Next(2, 6))];
            random.Shuffle(fingers);
            foreach (int finger in fingers)
            {
                yield return hands.Touch(With($"{finger}", Spot(c.Words[1..])));
                yield return Patience.Frames(random.Next(3));
            }
            yield return Wander(20);
            if (random.Next(10) == 0)
            {
                PushedInput.Focus(false);
                yield return Wander(3);
                PushedInput.Focus(true);
            }
            random.Shuffle(fingers);
            foreach (int finger in fingers)
            {
                yield return hands.Lift(With($"{finger}"));
                yield return Wander(random.Next(4));
            }
            if (Input.TouchCount > 0)
                throw new WalkFailure($"finger {Input.Touches[0].FingerId} is left over");
        }

        Command With(params string[] words) => c with { Words = words };

        IEnumerator Wander(int frames)
        {
            for (int frame = 0; frame < frames; frame++)
            {
                hands.Shift(_ => new Vector2(random.Next(-40, 41), random.Next(-40, 41)));
                yield return null;
            }
        }
    }

    string Spot(string[] spared)
    {
        Vector2[] centres = [.. spared.Select(Places.OnScreen).OfType<Vector2>()];
        while (true)
        {
            var spot = new Vector2(random.Next(Screen.Width), random.Next(Screen.Height));
            if (!Array.Exists(centres, centre => Vector2.LessThanAll(Vector2.Abs(spot - centre), Berth)))
                return $"@{spot.X},{Screen.Height - spot.Y}";
        }
    }

    string Offset() => $"{random.Next(-400, 401)},{random.Next(-300, 301)}";

    string Between(float least, float most) => $"{float.Lerp(least, most, random.NextSingle())}";
}
