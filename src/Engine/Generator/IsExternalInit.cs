namespace System.Runtime.CompilerServices;

/// <summary>Records need it, and the compiler's old library surface lacks it.</summary>
internal static class IsExternalInit;
