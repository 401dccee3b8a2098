/// <summary>
/// Whether this client is a developer's. While the switch is off, the debug button, log panel, test keys, screen movie and agent link do
/// nothing.
/// </summary>
public static class DeveloperSwitch
{
    const string DeveloperChannel = "1";

    public static bool IsOn { get; internal set; }

    /// <summary>Sets the switch. Called at the start of a run, when the publisher's services can name the channel.</summary>
    public static void Read() => IsOn = InitConfig.ShowDebug || ChannelConstant.ChannelId == DeveloperChannel;
}
