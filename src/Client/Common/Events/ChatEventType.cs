/*
 * Names the chat events; sender and listener meet by these exact texts.
 */
namespace kq.game.service;

public class ChatEventType
{
    public const string SEND_MSG = "send.msg";
    public const string SEND_MSG_EX = "send.msg.ex";
    public const string VOICE_TEXT = "chat.voice.text";
    public const string VOICE_PLAYEND = "chat.voice.playend";
}
