/*
 * Registers an empty handler for stPVPChallengeRecord, so the command is decoded on receipt and
 * ends here instead of reaching the scripts raw.
 */
using Common;

public class TestProcessor : BaseCmdProcessor
{
    public TestProcessor() => On<stPVPChallengeRecord>(SelectRole);

    [Inject]
    public IDataRepository dataRepo { get; set; }

    static void SelectRole(stPVPChallengeRecord cmd) { }
}
