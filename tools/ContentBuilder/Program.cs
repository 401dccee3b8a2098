/*
 * Runs one command of the content builder: the first argument picks an entry from the table of
 * commands, and the rest go to its code as an array of their own. The exit code is 0 after
 * success, 1 after a fault in the input and 2, with a list of the commands, when no entry matches.
 * Checking and packing share BuildWithoutFaults, which stops them at the first build whose check
 * finds faults.
 */
using ContentBuilder;

// The path is relative, so the program must be started in the folder that holds "content".
const string Source = "content";

// One line a command: how it is called, what it does, and the code.
(string Name, string Help, Action<string[]> Run)[] commands =
[
    (
        "build",
        "[FOLDER]: changed bundles, scripts and tables as loose files",
        a => new Builder(Source).BuildLoose(a.Length > 0 ? a[0] : "artifacts/content/sub_full")
    ),
    (
        "check",
        ": reads all content as the client does and looks for names that it asks for",
        _ => BuildWithoutFaults("artifacts/content/sub_full")
    ),
    (
        "package",
        "VERSION [FOLDER]: checks the content, and packs it as players get it, with its version lists",
        a =>
        {
            // Parsed before anything is built, so that a version it refuses ends the command
            // early.
            int version = Packages.ParseVersion(a.FirstOrDefault());
            var packages = new Packages(Source, a.Length > 1 ? a[1] : "artifacts/packages");
            BuildWithoutFaults(packages.Loose);
            var (folder, replacesOther) = packages.Build(version);
            Console.WriteLine($"Version {version} lies in {folder}");
            if (replacesOther)
                Console.WriteLine(
                    $"It differs from the version {version} that lay there: players who have that one only follow a higher number."
                );
        }
    ),
    (
        "installer",
        "VERSION FOLDER: a packed version as it lies beside the program, without the deferred packs",
        a => new Packages(Source, "artifacts/packages").CopyForInstaller(Packages.ParseVersion(a.FirstOrDefault()), a[1])
    ),
    (
        "paint",
        "SOURCE PICTURE: one landscape, portrait or sprite",
        a => File.WriteAllBytes(a[1], Builder.Png(new Builder(Source).Picture(a[0])))
    ),
    (
        "sheet",
        "FOLDER [FIGURE…]: pictures of all sprites, of the figures from four sides and of their clips",
        a => new Sheet(Source, new Builder(Source)).Write(a[0], a[1..])
    ),
    ("tables", "FOLDER DATABASE: the game tables from their CSV files", a => Tables.Build(a[0], a[1])),
];

// The entries are value tuples, so no match gives a tuple of nulls, not null itself; that is why
// Run is tested next.
var command = commands.FirstOrDefault(c => args.Length > 0 && c.Name == args[0]);
if (command.Run == null)
{
    Console.Error.WriteLine("usage: ContentBuilder COMMAND …");
    foreach (var c in commands)
        Console.Error.WriteLine($"  {c.Name} {c.Help}");
    return 2;
}
try
{
    command.Run(args[1..]);
    return 0;
}
catch (Exception e)
{
    // Unwrapped so that the test below sees the cause itself; further inner exceptions are not
    // reported.
    if (e is AggregateException { InnerExceptions: [var first, ..] })
        e = first;
    // These types count as faults of the input and become one message. Anything else is thrown on
    // as it was caught, an AggregateException still with its wrapping.
    if (e is not (SourceException or FormatException or System.Xml.XmlException or IOException))
        throw;
    Console.Error.WriteLine(e.Message);
    return 1;
}

static void BuildWithoutFaults(string folder)
{
    // The loose files must be written first, because the check reads them from this folder.
    new Builder(Source).BuildLoose(folder);
    var faults = Check.Run(Source, folder);
    if (faults.Count > 0)
        throw new SourceException("content", string.Join("\n  ", faults.Prepend($"{faults.Count} faults")));
}
