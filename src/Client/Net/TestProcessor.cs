using Common;

public class TestProcessor : BaseCmdProcessor
{
    public TestProcessor() => addProcessor<stPVPChallengeRecord>(7, selectRole);

    [Inject]
    public IDataRepository dataRepo { get; set; }

    static void selectRole(stPVPChallengeRecord cmd) { }
}
