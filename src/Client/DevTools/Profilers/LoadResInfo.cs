namespace kq.res;

/// <summary>The first load of a bundle.</summary>
/// <param name="isUIRes">Of the root "ui"; else of "res".</param>
/// <param name="len">Bytes.</param>
public readonly record struct LoadResInfo(bool isUIRes, bool isAsync, string ResName, int len);
