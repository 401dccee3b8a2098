namespace System.Runtime.CompilerServices;

/// <summary>The old library surface lacks it, and records need it.</summary>
static class IsExternalInit;
