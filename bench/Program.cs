using System.Diagnostics;
using System.Globalization;
using System.Reflection;
using BenchmarkDotNet.Running;

namespace Bench;

internal static class Program
{
    /// <summary>
    /// The first argument of a child process, which measures the figures that name it. The exit code is the number of misses.
    /// </summary>
    const string Alone = "alone";

    /// <summary>How many times slower than usual this machine is; the ceilings of times are raised by as much.</summary>
    static double slowness = 1;

    /// <summary>
    /// "quick [word]" prints the figures, or those with that word in their name or area, and ends with 1 when a median misses its
    /// demand. Anything else goes to BenchmarkDotNet.
    /// </summary>
    static int Main(string[] args)
    {
        if (args is not ["quick" or Alone, ..])
        {
            BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args);
            return 0;
        }
        Console.SetError(TextWriter.Null); // the client's log
        if (args is [Alone, var area, var name, var measured])
        {
            slowness = double.Parse(measured, CultureInfo.InvariantCulture);
            return AllFigures().Count(f => f.Area == area && f.Figure.Process == name && !Measure(f.Figure));
        }
        return MeasureAll(args.ElementAtOrDefault(1) ?? "");
    }

    static int MeasureAll(string word)
    {
        var chosen = AllFigures().Where(f => $"{f.Area} {f.Figure.Name}".Contains(word, StringComparison.OrdinalIgnoreCase)).ToList();
        if (chosen.Count == 0)
        {
            Console.WriteLine($"No figure has \"{word}\" in its name or area.");
            return 1;
        }
        MeasureMachine();
        Console.WriteLine($"{"", -64} {"at most", 9} {"median", 10} {"95 %", 10}");
        int missed = 0;
        foreach (var (area, figure) in chosen.DistinctBy(f => (f.Area, f.Figure.Process ?? (object)f.Figure)))
        {
            int misses = CountMisses(area, figure);
            if (misses > 0)
                misses = MeasureAgain(area, figure);
            missed += misses;
        }
        Console.WriteLine($"{chosen.Count} figures, {missed} missed");
        return missed == 0 ? 0 : 1;
    }

    static IEnumerable<(string Area, Figure Figure)> AllFigures() =>
        from type in typeof(Program).Assembly.GetTypes()
        orderby type.Name
        from field in type.GetFields(BindingFlags.Static | BindingFlags.Public)
        where field.FieldType == typeof(Figure[])
        from figure in (Figure[])field.GetValue(null)!
        select (type.Name, figure);

    static void MeasureMachine()
    {
        slowness = Machine.Slowness();
        if (slowness > 1.2)
            Console.WriteLine($"This machine is {slowness:0.0} times slower than usual, and the times may be as many times longer.");
    }

    /// <summary>
    /// Measures what has missed its demand once more, and the machine before it. Other programs come and go, so only the
    /// second try counts.
    /// </summary>
    static int MeasureAgain(string area, Figure figure)
    {
        double before = slowness;
        Console.WriteLine("Once more:");
        MeasureMachine();
        int misses = CountMisses(area, figure);
        slowness = before;
        return misses;
    }

    /// <summary>Measures a figure, with all others of its process, and returns how many missed their demand.</summary>
    static int CountMisses(string area, Figure figure)
    {
        if (figure.Process != null)
            return MeasureInOwnProcess(area, figure.Process);
        return Measure(figure) ? 0 : 1;
    }

    static int MeasureInOwnProcess(string area, string name)
    {
        using var process = Process.Start(Environment.ProcessPath!, [Alone, area, name, slowness.ToString(CultureInfo.InvariantCulture)]);
        process.WaitForExit();
        return process.ExitCode;
    }

    /// <summary>Measures a figure and prints its line. Returns whether the figure meets its demand.</summary>
    static bool Measure(Figure figure)
    {
        try
        {
            Figure.EmptyWorld();
            var (median, slow) = figure.Measure();
            bool kept = figure.Demand is not { } most || median <= (figure.IsTime ? most * slowness : most);
            string verdict = kept ? "" : "  TOO SLOW";
            Console.WriteLine($"{figure.Name, -64} {figure.Demand, 9} {median, 10:0.###} {slow, 10:0.###} {figure.Unit}{verdict}");
            return kept;
        }
        catch (Exception e)
        {
            Console.WriteLine($"{figure.Name, -64} FAILED: {e}");
            return false;
        }
    }
}
