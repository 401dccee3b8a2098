using Common;

/// <summary>Character selection: the scripts read the list from the raw command and choose.</summary>
public class SelectUserCmdProcessor : BaseCmdProcessor
{
    public SelectUserCmdProcessor() => On<stUserInfoUserCmd>(OnUserInfo);

    [Inject]
    public IDataRepository dataRepo { get; set; }

    static void OnUserInfo(stUserInfoUserCmd cmd) { }
}
