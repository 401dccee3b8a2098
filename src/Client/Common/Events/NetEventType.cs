/*
 * Holds the socket closing event's text, which compilation copies into callers.
 */
namespace Common;

public class NetEventType
{
    public const string TP_CLOSE_SOCKET = "net.closesocket";
}
