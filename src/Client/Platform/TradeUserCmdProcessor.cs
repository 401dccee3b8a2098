using System.Globalization;

/// <summary>
/// The client's part of a purchase: asks the server to open a charge, whose answer goes to the scripts, and hands the bill to the
/// publisher's services. Also handles the scripts' request for the account login.
/// </summary>
public class TradeUserCmdProcessor : BaseCmdProcessor
{
    public TradeUserCmdProcessor()
    {
        On<stMobileChargeBeginReturnUserCmd>(OnChargeBegun);
        Messenger.AddListener<uint, uint, uint>(TradeEventType.DO_PAY, OnDoPay);
        Messenger.AddListener<LuaTableRef>(TradeEventType.DO_LUA_PAY, OnDoLuaPay);
        Messenger.AddListener<LuaTableRef>(TradeEventType.DO_LUA_SDK_PAY, OnDoLuaSDKPay);
        Messenger.AddListener<LuaTableRef>(TradeEventType.DO_LUA_ZORV_PAY, OnDoLuaZORVPay);
        Messenger.AddListener(TradeEventType.DO_LUA_LOGIN_EVENT, OnDoLuaLogin);
    }

    [Inject]
    public IDataRepository _dataRepo { get; set; }

    // the scripts read the bill from the raw command
    static void OnChargeBegun(stMobileChargeBeginReturnUserCmd cmd) { }

    void OnDoPay(uint objid, uint num, uint price) => Charge(objid, num, price, "");

    void OnDoLuaPay(LuaTableRef order)
    {
        using (order)
            Charge((uint)Int(order, "objid"), (uint)Int(order, "num"), (uint)Int(order, "price"), Text(order, "from"));
    }

    void OnDoLuaSDKPay(LuaTableRef bill)
    {
        using (bill)
        {
            float price = Convert.ToSingle(bill.Get("price"), CultureInfo.InvariantCulture);
            SDKFactory.getInterface.Pay(
                Text(bill, "billno"),
                Text(bill, "product"),
                Text(bill, "name"),
                price,
                Int(bill, "num"),
                "",
                [Text(bill, "serverId"), Text(bill, "roleId"), Text(bill, "url")]
            );
        }
    }

    void OnDoLuaZORVPay(LuaTableRef bill)
    {
        using (bill)
            SDKFactory.getInterface.OnServerPaySuccess(Text(bill, "billno"));
    }

    void OnDoLuaLogin()
    {
        var sdk = SDKFactory.getInterface;
        if (!sdk.IsLogined() || sdk.extraInfo == "")
        {
            sdk.Login(0);
            LoggerHelper.Debug($"sdk login...");
            return;
        }
        Messenger.Broadcast(TradeEventType.DO_LUA_LOGIN);
        LoggerHelper.Debug($"start enter game...");
    }

    static void Charge(uint objid, uint num, uint price, string window)
    {
        Messenger.Broadcast<BaseCmd>(
            ServerEventType.SEND_CMD,
            new stMobileChargeBeginUserCmd
            {
                objid = objid,
                num = num,
                price = price,
                window = window,
            }
        );
        LoggerHelper.Debug($"mobile charge lua objid:{objid}, num:{num},price:{price},from:{window}");
    }

    /// <summary>Reads an integer. A missing key counts as 0; a text that is no number throws.</summary>
    static int Int(LuaTableRef table, string key) => Convert.ToInt32(table.Get(key), CultureInfo.InvariantCulture);

    static string Text(LuaTableRef table, string key) => table.OptionalText(key) ?? "";
}
