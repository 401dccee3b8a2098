/*
 * Constructing the class subscribes SendMsgEx, which turns each chat line into a voice-flagged
 * command and broadcasts it as SEND_CMD.
 */
using Common;

namespace kq.game.service;

/// <summary>Sends the lines that the voice recorder has composed.</summary>
public class ChatController
{
    public ChatController() => Messenger.AddListener<ChatMsg?>(ChatEventType.SEND_MSG_EX, SendMsgEx);

    [Inject]
    public ServerHandler serverHandler { get; set; }

    [Inject]
    public IDataRepository dataRepo { get; set; }

    static void SendMsgEx(ChatMsg? msg)
    {
        if (msg == null)
            return;
        // Without the explicit type argument, C# would infer stChannelChatUserCmd instead of
        // BaseCmd as the broadcast's type.
        Messenger.Broadcast<BaseCmd>(
            ServerHandler.SEND_CMD,
            new stChannelChatUserCmd
            {
                dwType = (uint)msg.sendType,
                pstrChat = msg.msg,
                dwFromID = (uint)msg.fromId,
                pstrName = msg.toUserName,
                zoneName = msg.toZoneName,
                specialFlag = enumChatSpecialFlag.CHATSPECIAL_VOICE,
            }
        );
        // Only a private line is also handed to the scripts, after its command was broadcast.
        if (msg.sendType == enumChatType.CHAT_TYPE_PRIVATE)
            LuaManager.Instance?.CallFunVoid("ChatUtil.AddVoiceItem", msg.msg);
    }
}
