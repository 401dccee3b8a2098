/*
 * Joins facts about the device, network and channel into one analytics record, handed to
 * LoggerHelper.reportData as a single string. The properties keep no state: each read asks Device,
 * AndroidUtil or the name resolver again. The record takes UDID and affiliate from here and the
 * rest of its identity from ChannelConstant as it stands at the moment of the call, so those
 * values must be set beforehand to appear in it.
 */
using System.Net;

/// <summary>Facts about this computer, and the analytics record that holds them.</summary>
[LuaVisible("ReportUtil")]
public static class ReportUtil
{
    public static string UDID => Device.UniqueId;
    public static string version => AndroidUtil.GetVersionName();

    /// <summary>
    /// Sent as genus in the record, so changing a spelling, "unknow" included, changes the reported
    /// data.
    /// </summary>
    public static string affiliate =>
        Device.Network switch
        {
            NetworkKind.Carrier => "CarrierDataNetwork",
            NetworkKind.Local => "wifi",
            _ => "unknow",
        };

    /// <summary>This computer's IP address; "" when its host name does not resolve.</summary>
    public static string localIPAddress
    {
        get
        {
            try
            {
                // A host can have several addresses: of three, the third is returned. An empty
                // list yields null, which becomes "".
                return Dns.GetHostAddresses(Dns.GetHostName()).LastOrDefault()?.ToString() ?? "";
            }
            catch (System.Net.Sockets.SocketException)
            {
                return "";
            }
        }
    }

    /// <summary>
    /// Sends optionStr as kingdom and state as phylum. Inside extra, pairs are split by commas: a
    /// 1920 x 1080 screen gives "ratio:1920*1080", and biPf "a" with extraChannel "b" gives
    /// "download_from:a_b", or just "a" when extraChannel is "".
    /// </summary>
    public static void onReportBiStartCounter(string optionStr, string state)
    {
        LoggerHelper.Debug($"onReportBiStartCounter  {optionStr}");
        LoggerHelper.reportData(
            "&metric=Equipment&snid="
                + ChannelConstant.snid
                + "&clientid=0&userid="
                + UDID
                + "&roleid="
                + ChannelConstant.loginUin
                + "&udid="
                + UDID
                + "&genus="
                + affiliate
                + "&equipment=early&kingdom="
                + optionStr
                + "&zone="
                + ChannelConstant.zone
                + "&phylum="
                + state
                + "&extra=ratio:"
                + Screen.Width
                + "*"
                + Screen.Height
                + ",download_from:"
                + ChannelConstant.biPf
                + (ChannelConstant.extraChannel == "" ? "" : "_" + ChannelConstant.extraChannel)
                + ",Channel_Type:,udid:"
                + UDID
                + ",phone_type:"
                + Device.Model
                + ",phone_version:"
                + Device.OperatingSystem
                + ",phone_gpu_id:"
                + Device.GraphicsId
                + ",phone_gpu_name:"
                + Device.GraphicsName
                + ",phone_gpu_type:"
                + Device.GraphicsVersion
                + ",phone_cpu_info:"
                + AndroidUtil.GetCpuInfo()
                + ",opengl_version:"
                + AndroidUtil.GetOpenGLinfo()
                + ",pfChannel:"
                + ChannelConstant.pfChannel
        );
    }
}
