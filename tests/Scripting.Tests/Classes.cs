/*
 * Provides the types that scripts work on in the scripting tests: enums, a value type, a delegate,
 * a chain of classes from Body through Unit to Hero, and static helpers. Attributes decide what
 * scripts may see: LuaVisible opens a type or member, and LuaHidden closes one. Many methods only
 * return a word or their own argument, so a test can tell which overload was chosen or how a value
 * was converted. Static members such as Unit.made and Tool.kept outlive a single test.
 */
using System.Numerics;
using Scripting;

[assembly: LuaImport(typeof(System.Text.StringBuilder), "Builder", "Clear")]

namespace Scripting.Tests;

#pragma warning disable CS0649, CS8618

/// <summary>
/// Carries no attribute of its own, although the visible class Unit has a field of this type. No
/// member has the value 0.
/// </summary>
public enum Mode
{
    Walk = 1,
    Run = 2,
}

/// <summary>
/// High lies above 127, so it tells an unsigned byte from a signed one.
/// </summary>
[LuaVisible("game.Tone")]
public enum Tone : byte
{
    Low = 3,
    High = 200,
}

/// <summary>
/// The names for scripts stand in the same order as the constructor's parameters.
/// </summary>
[LuaVisible("Tint"), LuaValue("r", "g", "b", "a")]
public readonly record struct Tint(float R, float G, float B, float A);

public delegate bool Judge(string text, int number);

/// <summary>A base class that is not open to scripts by itself: its members count as those of its subclasses.</summary>
public abstract class Body : HostObject
{
    public float weight = 70;

    public virtual string Describe(string with) => "body " + with;

    /// <summary>
    /// A dead body counts as equal to null, on either side. Two different dead bodies are not equal
    /// to each other.
    /// </summary>
    public static bool operator ==(Body? a, Body? b) =>
        ReferenceEquals(a, b) || (a is null && b is { Dead: true }) || (b is null && a is { Dead: true });

    public static bool operator !=(Body? a, Body? b) => !(a == b);

    /// <summary>
    /// Goes by identity alone, unlike ==: for a dead body, == null is true but Equals(null) is
    /// false.
    /// </summary>
    public override bool Equals(object? other) => ReferenceEquals(this, other);

    /// <summary>
    /// The same for all bodies, so hash tables have to tell them apart by Equals.
    /// </summary>
    public override int GetHashCode() => 1;

    [LuaHidden]
    public bool Dead;
}

[LuaVisible("game.Unit")]
public class Unit : Body
{
    public const int LIMIT = 40;
    /// <summary>
    /// Counts every unit made, heroes included; the constructor with a name calls the plain one and
    /// so counts once.
    /// </summary>
    public static int made;
    public string name = "u";
    public Mode mode = Mode.Walk;
    public Tone tone = Tone.High;
    public Vector3 position;
    public Tint tint = new(1, 0.5f, 0, 1);
    public ulong id;
    public int? rank;
    public float sum;
    /// <summary>
    /// Readonly protects only the reference; marks and friends can still be filled and changed.
    /// </summary>
    public readonly List<int> marks = [4, 5];
    public readonly Dictionary<string, Unit> friends = [];
    public LuaFunctionRef? callback;
    public Func<int, string>? label;
    public float Speed { get; set; }
    /// <summary>
    /// The @ only lets C# accept the keyword; the member's real name is lock.
    /// </summary>
    public string @lock { get; set; } = "shut";
    public event Action<float>? Moved;

    public Unit() => made++;

    public Unit(string name)
        : this() => this.name = name;

    /// <summary>
    /// Keeps only the sum and leaves position alone: MoveTo(1, 2, 3) sets sum to 6.
    /// </summary>
    public void MoveTo(float x, float y, float z) => sum = x + y + z;

    public void SetPos(Vector3 p) => position = p;

    public Vector3 GetPos() => position;

    public float GetX() => position.X;

    /// <summary>
    /// The one place that raises Moved; without listeners nothing happens.
    /// </summary>
    public void Fire(float v) => Moved?.Invoke(v);

    public string Ask(Judge judge) => judge("text", 3) ? "yes" : "no";

    /// <summary>
    /// Gives "none" both when no label is set and when the label returns null.
    /// </summary>
    public string Label(int i) => label?.Invoke(i) ?? "none";

    public override string Describe(string with) => "unit " + with;

    /// <summary>
    /// Every repeat ends in a space: without arguments the result is "hi you hi you ".
    /// </summary>
    public string Greet(string who = "you", int times = 2) => string.Concat(Enumerable.Repeat("hi " + who + " ", times));

    /// <summary>
    /// Both arguments are input and output: 1 and 2 come back as 2 and 1.
    /// </summary>
    public void Swap(ref int a, ref int b) => (a, b) = (b, a);

    /// <summary>
    /// Throws when the name is already taken, because Add does not overwrite.
    /// </summary>
    public void Befriend(string as_, Unit friend) => friends.Add(as_, friend);

    public void Fail(string text) => throw new InvalidOperationException(text);

    /// <summary>
    /// T cannot be inferred from an argument, so a caller has to name it.
    /// </summary>
    public T Any<T>() => default!;

    [LuaHidden]
    public void Secret() { }

    /// <summary>
    /// A Span cannot be boxed or stored as an object.
    /// </summary>
    [LuaHidden]
    public Span<int> Raw => default;

    public override string ToString() => "Unit " + name;
}

[LuaVisible("game.Hero")]
public class Hero : Unit
{
    public int level = 3;

    /// <summary>
    /// Adds an overload beside the inherited one for strings: 5 gives "hero 5", while "x" still
    /// reaches Unit and gives "unit x".
    /// </summary>
    public string Describe(int number) => "hero " + number;

    [LuaVisible]
    public class Badge(int value)
    {
        public int Value => value;
    }
}

/// <summary>A class with only one member open to scripts.</summary>
public static class Half
{
    [LuaVisible]
    public static int Open() => 1;

    public static int Shut() => 2;
}

[LuaVisible("Tool")]
public static class Tool
{
    public static bool flag;
    public static Action? later;
    public static LuaTableRef? kept;

    public static double Add(double a, double b) => a + b;

    /// <summary>
    /// The two overloads return their own names, since a number such as 1 would fit both.
    /// </summary>
    public static string Random(int a, int b) => "int";

    public static string Random(float a, float b) => "float";

    public static string Child(Unit u, string path) => "path";

    public static string Child(Unit u, int index) => "index";

    public static string Child(Unit u) => "none";

    public static string Kind(Vector2 v) => "2";

    public static string Kind(Vector3 v) => "3";

    public static string Kind(LuaTableRef t) => "table";

    /// <summary>
    /// Takes what no closer overload fits and names the runtime type of the argument, which must
    /// not be null.
    /// </summary>
    public static string Kind(object o) => o.GetType().Name;

    public static string Join(string with, params object[] parts) => string.Join(with, parts);

    /// <summary>
    /// When the text is no number, the result is false and value is 0.
    /// </summary>
    public static bool TryGet(string key, out int value) => int.TryParse(key, out value);

    /// <summary>
    /// Returned unchanged, so that any loss comes from the conversion: a double cannot hold every
    /// whole number above 2^53.
    /// </summary>
    public static ulong ULong(ulong v) => v;

    public static uint UInt(uint v) => v;

    public static long Long(long v) => v;

    public static byte[] Echo(byte[] b) => b;

    public static string Text(string t) => t;

    public static int Length(string t) => t.Length;

    public static int Sum(int[] numbers) => numbers.Sum();

    public static int Total(Dictionary<string, int> map) => map.Values.Sum();

    public static int[] Numbers() => [1, 2, 3];

    /// <summary>
    /// Does no rounding itself; a fraction can only be dealt with on the way to int.
    /// </summary>
    public static int Round(int v) => v;

    /// <summary>
    /// Flips the sign of x, y and z and keeps w, so a mixed-up component shows.
    /// </summary>
    public static Quaternion Turn(Quaternion q) => Quaternion.Conjugate(q);

    public static Unit Opaque(Unit u) => u;

    public static string NameOf(Type type) => type.Name;

    /// <summary>
    /// Returns a library class that has no script attribute here, typed only as object.
    /// </summary>
    public static object Foreign() => new Version(1, 2);

    /// <summary>
    /// Takes over the reference: it is disposed after the call, even when the function throws.
    /// </summary>
    public static void Call(LuaFunctionRef f)
    {
        using (f)
            f.Call();
    }

    /// <summary>
    /// Turns a LuaException into false and its message; other exceptions pass through. The function
    /// reference is disposed in each case.
    /// </summary>
    public static bool Catch(LuaFunctionRef f, out string text)
    {
        text = "";
        using (f)
            try
            {
                f.Call();
                return true;
            }
            catch (LuaException e)
            {
                text = e.Message;
                return false;
            }
    }

    /// <summary>
    /// Afterwards u == null is true in C#, although the object itself still exists.
    /// </summary>
    public static void Kill(Unit u)
    {
        u.Dead = true;
        LuaHost.Forget(u);
    }

    public static int Wait() => throw new NotSupportedException();
}
