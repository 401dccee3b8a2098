/*
 * Compares the matrices and rectangles that transforms report with values worked out afresh, after
 * random changes to a small forest of objects. Each seed starts a new world; at each step Change
 * alters one object and the test then looks at about two thirds of them. WorldOf and IsNear check
 * the matrix, and CheckRectangle checks the layout of those that are a RectTransform. The seed,
 * step and name in a failure message tell which run to repeat.
 */
namespace Engine.Tests;

/// <summary>Objects move, turn, change their parents and become elements at random. What transforms have worked out ahead stays true.</summary>
public class RandomTreeTests : WorldTest
{
    [Fact]
    public void Matrices_and_rectangles_follow_every_change()
    {
        for (int seed = 0; seed < 300; seed++)
        {
            World.Reset();
            var dice = new Random(seed);
            var all = Enumerable.Range(0, 8).Select(i => new GameObject($"{i}")).ToList();
            var seen = new Dictionary<Transform, (int Version, Matrix4x4 Place)>();
            for (int step = 0; step < 60; step++)
            {
                Change(dice, all);
                // not all are looked at each time, so that some are still out of date when the next change comes
                foreach (var t in all.Where(_ => dice.Next(3) > 0).Select(x => x.Transform))
                {
                    string where = $"seed {seed}, step {step}, object {t.Name}";
                    var place = t.LocalToWorld;
                    Assert.True(IsNear(WorldOf(t), place), where);
                    // An unchanged Version promises exactly the same matrix, not just a near one.
                    // A new Version promises nothing, and the first look at a transform has
                    // nothing to compare with.
                    Assert.True(!seen.TryGetValue(t, out var last) || last.Version != t.Version || last.Place == place, where + " version");
                    seen[t] = (t.Version, place);
                    if (t is RectTransform rect)
                        CheckRectangle(rect, where);
                }
            }
        }
    }

    static void Change(Random dice, List<GameObject> all)
    {
        var one = all[dice.Next(all.Count)];
        var t = one.Transform;
        // Cases 4 to 6 fall through to the default for a plain transform, which so changes its
        // parent on four throws of nine, a RectTransform on one.
        switch (dice.Next(9))
        {
            case 0:
                t.LocalPosition = Any(dice);
                break;
            case 1:
                t.LocalEulerAngles = Any(dice) * 30;
                break;
            case 2:
                t.LocalScale = Any(dice);
                break;
            case 3:
                one.AddComponent("RectTransform");
                break;
            case 4 when t is RectTransform rect:
                rect.Pivot = Flat(dice) / 5;
                break;
            case 5 when t is RectTransform rect:
                rect.AnchorMin = Flat(dice) / 5;
                break;
            case 6 when t is RectTransform rect:
                rect.OffsetMax = Flat(dice) * 10;
                break;
            case 7:
                // The copy takes the original's place in the list. Listed objects below the
                // original die with it and are removed; if there were two, six remain and two new
                // roots are added.
                all[all.IndexOf(one)] = GameObject.Instantiate(one, t.Parent);
                EngineObject.DestroyImmediate(one);
                all.RemoveAll(x => x == null);
                while (all.Count < 8)
                    all.Add(new GameObject("new"));
                break;
            default:
                var parent = all[dice.Next(all.Count)].Transform;
                // Moving an object below its own descendant would close a ring, and WorldOf would
                // never reach a root.
                if (!parent.IsChildOf(t))
                    t.SetParent(dice.Next(3) == 0 ? null : parent, keepWorld: false);
                break;
        }
    }

    /// <summary>
    /// X and Y run from -4 to 4 and may be 0, so used as a scale this can flatten an object. Z runs
    /// from 1 to 3.
    /// </summary>
    static Vector3 Any(Random dice) => new(dice.Next(-4, 5), dice.Next(-4, 5), dice.Next(1, 4));

    static Vector2 Flat(Random dice) => new(dice.Next(6), dice.Next(6));

    static Matrix4x4 WorldOf(Transform t)
    {
        // With row vectors the leftmost matrix applies first: scale, rotation, translation, then
        // the parent's.
        var own =
            Matrix4x4.CreateScale(t.LocalScale)
            * Matrix4x4.CreateFromQuaternion(t.LocalRotation)
            * Matrix4x4.CreateTranslation(t.LocalPosition);
        return t.Parent is { } parent ? own * WorldOf(parent) : own;
    }

    static bool IsNear(Matrix4x4 a, Matrix4x4 b)
    {
        for (int i = 0; i < 16; i++)
            if (Math.Abs(a[i / 4, i % 4] - b[i / 4, i % 4]) > 1e-3f * (1 + Math.Abs(a[i / 4, i % 4])))
                return false;
        return true;
    }

    static void CheckRectangle(RectTransform rect, string where)
    {
        var above = rect.Parent as RectTransform;
        var room = above?.Size ?? default;
        var span = rect.AnchorMax - rect.AnchorMin;
        // The origin is the point from which AnchoredPosition counts, relative to the parent's
        // pivot. In a parent 100 wide with its pivot at 0.5, both anchors at 1 give 100 * (1 -
        // 0.5) = 50, so an anchored X of -10 means a local X of 40. Without a RectTransform above,
        // room and origin are zero.
        var origin = above is null ? default : room * (rect.AnchorMin + span * rect.Pivot - above.Pivot);
        var place = new Vector2(rect.LocalPosition.X, rect.LocalPosition.Y);
        Assert.True(Vector2.Distance(origin + rect.AnchoredPosition, place) < 0.05f, where + " anchored position");
        Assert.True(Vector2.Distance(room * span + rect.SizeDelta, rect.Size) < 0.05f, where + " size");
    }
}
