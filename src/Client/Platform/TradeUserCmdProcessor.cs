/// <summary>The payment hand-off.</summary>
public class TradeUserCmdProcessor : BaseCmdProcessor
{
    [Inject] public IDataRepository _dataRepo { get; set; }
}
