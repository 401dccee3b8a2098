namespace kq.city;

/// <summary>Titles and models of the object layers of city and siege, from the pool of interface parts.</summary>
public static class PooledViews
{
    /// <summary>Loads the asset that is named like the last part of the path. Returns null when it cannot be loaded.</summary>
    public static GameObject? Load(string path) =>
        UIModelPool.GetInst().LoadUI(path.ToLowerInvariant() + ".vaskel", TemplatePath.Last(path));
}
