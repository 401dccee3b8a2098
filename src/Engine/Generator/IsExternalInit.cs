namespace System.Runtime.CompilerServices;

/// <summary>The marker type that records need, which the generator's old target framework lacks.</summary>
internal static class IsExternalInit;
