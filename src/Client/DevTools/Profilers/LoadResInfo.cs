namespace kq.res;

/// <summary>The first load of a bundle.</summary>
/// <param name="isUIRes">True for a bundle of the root "ui", false for one of "res".</param>
/// <param name="len">The file's size in bytes.</param>
public readonly record struct LoadResInfo(bool isUIRes, bool isAsync, string ResName, int len);
