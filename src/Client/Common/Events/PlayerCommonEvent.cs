/// <summary>Events about the player: answers of the publisher's services, and requests to share or to copy a text.</summary>
public static class PlayerCommonEvent
{
    public const string PAY_FROM_ZK_RESULT = "player.pay.from.zk.result";
    public const string GET_TOKEN_RESULT = "player.get.token.result";
    public const string CHECK_UPDATE_INFO = "player.check.update.info";
    public const string PLAYER_TOLVAK_SHARE = "player.tolvak.share";
    public const string PLAYER_TOLVAK_SHARE_TO_LUA = "player.tolvak.share.to.lua";
    public const string PLAYER_COPY_LABLE_TEXT_LUA = "player.copy.lable.text.lua";
}
