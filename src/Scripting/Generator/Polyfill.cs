namespace System.Runtime.CompilerServices;

/// <summary>The marker type that records need and that .NET Standard 2.0 lacks.</summary>
static class IsExternalInit;
