using Common;

public class TestProcessor : BaseCmdProcessor
{
    public TestProcessor() => On<stPVPChallengeRecord>(selectRole);

    [Inject]
    public IDataRepository dataRepo { get; set; }

    static void selectRole(stPVPChallengeRecord cmd) { }
}
