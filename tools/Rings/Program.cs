using Rings;

// Prints every use of a name in src/Client that goes against the rings, and ends with 1 if there is one. Run it from the repository's root.
var client = ClientSources.Read("src/Client");
var faults = client
    .Folders.Where(folder => Ring.Of(folder) == null)
    .Select(folder => $"src/Client/{folder}: belongs to no ring")
    .Concat(client.Uses().Where(use => use.Fault != null).Select(use => $"{use.File}:{use.Line}: {use.Name}: {use.Fault}"))
    .Distinct()
    .Order()
    .ToList();
faults.ForEach(Console.WriteLine);
return faults.Count == 0 ? 0 : 1;
