/// <summary>The shared data store for code that is not filled by injection.</summary>
public class DataUtil
{
    static DataUtil? instance;

    public static DataUtil GetInstance() => instance ??= new DataUtil();

    public IDataRepository? dataRepo { get; set; }
}
