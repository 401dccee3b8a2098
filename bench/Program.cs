using System.Diagnostics;
using System.Globalization;
using System.Reflection;
using BenchmarkDotNet.Running;

namespace Bench;

internal static class Program
{
    /// <summary>"quick [part of a name]" prints the figures; anything else goes to BenchmarkDotNet.</summary>
    private static void Main(string[] args)
    {
        if (args is not ["quick", ..])
        {
            BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args);
            return;
        }
        Console.SetError(TextWriter.Null); // the client's log
        foreach (Figure figure in AllFigures().Where(f => args.Length == 1 || f.Name.Contains(args[1])))
        {
            if (figure.IsCold && args.Length == 1)
                Process.Start(Environment.ProcessPath!, ["quick", figure.Name]).WaitForExit();
            else
                Print(figure);
        }
    }

    private static IEnumerable<Figure> AllFigures() =>
        typeof(Program)
            .Assembly.GetTypes()
            .OrderBy(t => t.Name)
            .SelectMany(t => t.GetFields(BindingFlags.Static | BindingFlags.Public))
            .Where(f => f.FieldType == typeof(Figure[]))
            .SelectMany(f => (Figure[])f.GetValue(null)!);

    private static void Print(Figure figure)
    {
        double measured = figure.Measure();
        string demand = figure.Demand is { } most ? $"at most {most, 7} {figure.Unit}" : "";
        Console.WriteLine(
            string.Create(
                CultureInfo.InvariantCulture,
                $"{figure.Name, -52} {demand, -20} {measured, 10:0.##} {figure.Unit}{(measured > figure.Demand ? "  TOO SLOW" : "")}"
            )
        );
    }
}
