using kq.util;

/// <summary>What the platform services keep for a run. The publisher's services are started once a process and stay.</summary>
static class PlatformState
{
    public static void Reset()
    {
        AudioManager.Instance().clearAudioClipDic();
        WWWUtil.Reset();
        MicroPhoneInput.Reset();
        ChatManager.Reset();
    }
}
