/// <summary>
/// Holds the shared data store for code that is not filled by injection. Nothing here uses it; <see cref="Context"/> injects the
/// <see cref="IDataRepository"/> instead.
/// </summary>
public class DataUtil
{
    static DataUtil? instance;

    public static DataUtil GetInstance() => instance ??= new DataUtil();

    public IDataRepository? dataRepo { get; set; }
}
