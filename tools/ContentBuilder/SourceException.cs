namespace ContentBuilder;

/// <summary>A fault in a source file; ends the build with one clear line.</summary>
public sealed class SourceException(string file, string message) : Exception(file + ": " + message);
