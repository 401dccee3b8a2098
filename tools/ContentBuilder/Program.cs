using ContentBuilder;

// One line a command: what it is called, what it does, and the code.
(string Name, string Help, Func<string[], int> Run)[] commands =
[
];

var command = commands.FirstOrDefault(c => args.Length > 0 && c.Name == args[0]);
if (command.Run != null) return command.Run(args[1..]);
Console.Error.WriteLine("usage: ContentBuilder COMMAND …");
foreach (var c in commands) Console.Error.WriteLine($"  {c.Name,-8} {c.Help}");
return 2;
