/// <summary>Whether this client is a developer's. Without it the debug button, log panel, test keys, screen movie and agent link are dead.</summary>
public static class DeveloperSwitch
{
    const string DeveloperChannel = "1";

    public static bool IsOn { get; internal set; }

    /// <summary>At the start of a run, when the publisher's services can name the channel.</summary>
    public static void Read() => IsOn = InitConfig.ShowDebug || ChannelConstant.ChannelId == DeveloperChannel;
}
