/*
 * Turns game events into form texts or JSON and passes them to the report server or the
 * publisher's SDK. Most reporting methods build a text with Record, and Add hands it to the
 * PostQueue of its kind, whose posting step is PostRecord. From there PostWebRequest and Post send
 * it, and an I/O failure ends as a log line and an empty answer. StartPostReportData fills the
 * queue fields, which the other methods share. The reports to the SDK bypass the queues, so they
 * do not depend on that start.
 */
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using CommonLib.zlib;

/// <summary>
/// Tells the report server what players do. Each kind of record has a queue and a thread of its own, so that a slow answer holds
/// up its own kind only. Records made before <see cref="StartPostReportData"/> are dropped.
/// </summary>
[LuaVisible("ReportBIToolsUtil")]
public static class ReportBIToolsUtil
{
    /// <summary>
    /// Null until StartPostReportData has run; it also serves as the mark that the queues were
    /// started.
    /// </summary>
    static PostQueue? postReportData;
    static PostQueue? challengepostReportData;
    static PostQueue? otherpostReportData;
    static PostQueue? uipanelPostReportData;
    static PostQueue? combatQueuePostReportData;
    static PostQueue? handIconPostReportData;
    /// <summary>
    /// Filled by the first call of Getsysinfo and kept for the rest of the process.
    /// </summary>
    static string sysinfo = "";

    /// <summary>The zone of the logged-in player.</summary>
    public static string zone { get; set; } = "";

    /// <summary>Whether the scripts show their developer display; handed to "UIController.SetDebugShow" at the start.</summary>
    public static bool isDebugShow = true;

    /// <summary>
    /// UDID goes into the form records and BIUDID into the guide's JSON; both read the same device
    /// id.
    /// </summary>
    public static string UDID => ChannelConstant.biImei;
    public static string BIUDID => ChannelConstant.biImei;

    /// <summary>Starts the queues and their threads, once a process: a restart keeps them.</summary>
    public static void StartPostReportData()
    {
        if (postReportData != null)
            return;
        LoggerHelper.Debug("onReportBiStartCounter start");
        // Start passes the address as a function, so the setting is read when the queue asks for
        // it and not at this moment.
        postReportData = Start("player records", "/report_xs.php");
        challengepostReportData = Start("challenge records", "/report_tz.php");
        // The queue's own address is empty, because otherreportData brings one with each record.
        otherpostReportData = new PostQueue("other records", () => "", PostRecord);
        uipanelPostReportData = Start("panel records", "/report_ui.php");
        combatQueuePostReportData = Start("battle records", "/report_combat.php");
        // This path has no leading slash, unlike those above, so handIconReportUrl has to end with
        // one while biReportUrl must not.
        handIconPostReportData = new PostQueue("head icons", () => Join(GameConfig.handIconReportUrl, "up_head_img.php"), PostRecord);

        static PostQueue Start(string name, string path) => new(name, () => Join(GameConfig.biReportUrl, path), PostRecord);
        // A missing base address gives "" and not a bare path such as "/report_ui.php", so the
        // result can still be recognized as no address.
        static string Join(string? address, string path) => string.IsNullOrEmpty(address) ? "" : address + path;
    }

    public static void onReportBiStartCounter(string optionStr, string userName, string state) =>
        reportData(
            Record(
                ("userid", UDID),
                ("charid", ChannelConstant.userID),
                ("username", userName),
                ("channel", ChannelConstant.BiChannel),
                ("kingdom", optionStr),
                ("phylum", state),
                ("zone", ChannelConstant.zone),
                ("sysinfo", Getsysinfo())
            )
        );

    /// <summary>
    /// Shares the record's layout with onReportOtherBiStartCounter through Challenge; a field added
    /// there changes both reports.
    /// </summary>
    public static void onReportChallengeBiStartCounter(string optionStr, string state, string type, BiReward? rewards, int isfirst) =>
        challengereportData(Challenge(optionStr, state, type, rewards, isfirst));

    /// <summary>
    /// Sends the same fields as the challenge report, but to another page and through the queue
    /// whose records carry their own address.
    /// </summary>
    public static void onReportOtherBiStartCounter(string optionStr, string state, string type, BiReward? rewards, int isfirst) =>
        otherreportData(GameConfig.biReportUrl + "/report_cf.php", Challenge(optionStr, state, type, rewards, isfirst));

    public static void onReportUiStartCounter(string optionStr, string type) =>
        uiPostReportData(
            Record(
                ("userid", UDID),
                ("charid", ChannelConstant.userID),
                ("name", ChannelConstant.username),
                ("kingdom", optionStr),
                ("zone", ChannelConstant.zone),
                ("channel", ChannelConstant.pfChannel),
                ("level", ChannelConstant.userlevel),
                ("vip_level", ChannelConstant.viplevel)
            )
        );

    /// <summary>
    /// The type goes out under the key "tiaoguo"; the server sees the keys and not the parameter
    /// names, so renaming a parameter is harmless but renaming a key is not.
    /// </summary>
    public static void onReportBattleCounter(string combat, string type, string steps) =>
        combatPostReportData(
            Record(
                ("userid", UDID),
                ("accname", ChannelConstant.loginUin),
                ("charid", ChannelConstant.userID),
                ("name", ChannelConstant.username),
                ("zone", ChannelConstant.zone),
                ("tiaoguo", type),
                ("steps", steps),
                ("combat", combat)
            )
        );

    /// <summary>
    /// The picture is encoded on the calling thread, before anything is queued, so the queue holds
    /// text and no reference to the texture. The range [1..] drops the "&amp;" that Record puts
    /// first, so this form begins with "userid=".
    /// </summary>
    public static void onReportHandIconStartCounter(Texture2D texture, string userid, string zone) =>
        handPostReportData(
            Record(
                ("userid", userid),
                ("zoneid", zone),
                ("ptid", GameConfig.ptid),
                ("img", Convert.ToBase64String(texture.EncodeJpeg(50)))
            )[1..]
        );

    // the following methods queue records that the caller has already formatted
    public static void reportData(string message) => Add(postReportData, "onReportBiStartCounter :  ", message);

    public static void challengereportData(string message) => Add(challengepostReportData, "challengepostReportData", message);

    /// <summary>
    /// Queues a record for an address of its own. A record without an address is dropped: it would block the queue for good.
    /// </summary>
    public static void otherreportData(string? url, string message)
    {
        if (string.IsNullOrEmpty(url))
            LoggerHelper.Debug("post error url :");
        else
            Add(otherpostReportData, "otherpostReportData", message, url);
    }

    public static void uiPostReportData(string message) => Add(uipanelPostReportData, "uipanelPostReportData", message);

    public static void combatPostReportData(string message) => Add(combatQueuePostReportData, "combatQueuePostReportData ", message);

    public static void handPostReportData(string message) => Add(handIconPostReportData, "uipanelPostReportData", message);

    /// <summary>Reports a step of the start or the update to the publisher.</summary>
    public static void onBIExternData(string action, string phylum, string classfield)
    {
        LoggerHelper.Debug($"#BI EXTERNDATA...{action}_{phylum}_{classfield}");
        // Called directly on the caller's thread, so these early steps are reported even before
        // the queues exist.
        SDKFactory.getInterface.doSdkUpExternDataUpdate(action, phylum, classfield);
    }

    /// <summary>Reports a step of the newcomers' guide to the publisher.</summary>
    public static void sendBIData(string user_level, string family, string genus, string roleid, string date, string time)
    {
        // JsonObject writes its keys in the order given here. "clientid" comes from this class's
        // own zone property, whereas the form records read ChannelConstant.zone.
        var record = new JsonObject
        {
            ["userId"] = ChannelConstant.loginUin,
            ["charid"] = ChannelConstant.userID,
            ["clientid"] = zone,
            ["userLevel"] = user_level,
            ["counter"] = "guide",
            ["value"] = "",
            ["kingdom"] = "1",
            ["phylum"] = "",
            ["classfield"] = "强制引导",
            ["family"] = family,
            ["genus"] = genus,
            ["counterDate"] = date,
            ["counterTime"] = time,
            ["extra"] = "donwload_from:" + ChannelConstant.BiChannel + ",user_level:" + user_level,
            ["udid"] = BIUDID,
            ["roleId"] = roleid,
        };
        string json = record.ToJsonString(new JsonSerializerOptions { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping });
        // Logs the length in place of the record, which holds the account and role ids.
        LoggerHelper.Debug($"#BI ECONOMYDATA...{family}_{genus},length:{json.Length}");
        SDKFactory.getInterface.sendBIData("counter", json);
    }

    public static string Getsysinfo()
    {
        // Asks the device once only; a value that changes later in the run does not show up in the
        // records.
        if (sysinfo == "")
            sysinfo =
                Device.OperatingSystem
                + " \r\n cpu: "
                + Device.Processor
                + " ^ mrm: "
                + Device.MemoryMb
                + " Mb ^ GPU: "
                + Device.GraphicsName
                + " vendor: "
                + Device.GraphicsVendor
                + " ^ g: "
                + Device.GraphicsVersion
                + " ^dN: "
                + Device.Name
                + " ^dM: "
                + Device.Model;
        return sysinfo;
    }

    /// <summary>
    /// Posts a form and blocks until the answer is there. <paramref name="dataEncode"/> names the encoding; none means UTF-8.
    /// </summary>
    public static string PostWebRequest(string postUrl, string paramData, string? dataEncode = null) =>
        Post(postUrl, EncodingOf(dataEncode).GetBytes(paramData), 600_000);

    /// <summary>
    /// Uses UTF-8 and the limit of PostWebRequest, 600,000 ms or ten minutes, so it belongs on a
    /// worker thread.
    /// </summary>
    public static string sendPosts(string url, string msg) => PostWebRequest(url, msg);

    /// <summary>Posts a form whose text after "&amp;data=" is compressed and sent as raw bytes. Always returns "".</summary>
    public static string PostWebRequest_Noret(string postUrl, string paramData, string? dataEncode = null)
    {
        // The length of "&data=", the prefix that the caller must put first.
        const int Head = 6;
        // Without this test the range below would throw for a text shorter than the prefix.
        if (paramData.Length < Head)
        {
            LoggerHelper.Debug("post error log error:the text has no \"&data=\"");
            return "";
        }
        var encoding = EncodingOf(dataEncode);
        // The prefix stays plain and only the rest is compressed: "&data=abc" becomes the six
        // bytes of "&data=" followed by the compressed bytes of "abc". A null from Compress counts
        // as no bytes, which leaves the prefix alone.
        byte[] body = [.. encoding.GetBytes(paramData[..Head]), .. ZlibUtil.Compress(encoding.GetBytes(paramData[Head..])) ?? []];
        // Waits at most one minute, against ten in PostWebRequest. The answer is dropped, so a
        // caller learns of a failure only from the log.
        Post(postUrl, body, 60_000);
        return "";
    }

    /// <summary>
    /// Null and "" both mean UTF-8; other names are looked up by Charset.
    /// </summary>
    static Encoding EncodingOf(string? name) => string.IsNullOrEmpty(name) ? Encoding.UTF8 : Charset.Find(name);

    /// <summary>
    /// The rewards are turned into text by BiReward.ToString: ids 101 and 102 with the single count
    /// 5 give "101,5;102,0", as a missing count is written as 0.
    /// </summary>
    static string Challenge(string optionStr, string state, string type, BiReward? rewards, int isfirst) =>
        Record(
            ("userid", UDID),
            ("charid", ChannelConstant.userID),
            ("accname", ChannelConstant.loginUin),
            ("channel", ChannelConstant.pfChannel),
            ("kingdom", optionStr),
            ("phylum", state),
            ("zone", ChannelConstant.zone),
            ("reward", rewards),
            ("type", type),
            ("shouci", isfirst),
            ("level", ChannelConstant.userlevel),
            ("vip_level", ChannelConstant.viplevel)
        );

    /// <summary>
    /// Joins the fields as "&amp;key=value" in the given order, so the text starts with "&amp;".
    /// The keys are written as they are; the values go through LoggerHelper.Plain, with null passed
    /// on as null.
    /// </summary>
    static string Record(params ReadOnlySpan<(string key, object? value)> fields)
    {
        var text = new StringBuilder();
        foreach (var (key, value) in fields)
            text.Append('&').Append(key).Append('=').Append(LoggerHelper.Plain(value?.ToString()));
        return text.ToString();
    }

    /// <summary>
    /// The common end of the queueing methods. Only otherreportData passes a url. The log line
    /// shows the described record, never its values.
    /// </summary>
    static void Add(PostQueue? queue, string label, string message, string? url = null)
    {
        if (queue == null)
            return;
        queue.Add(message, url);
        LoggerHelper.Debug($"{label}{Describe(message)}");
    }

    /// <summary>
    /// Runs as the posting step of the queues and blocks until the answer or the time limit.
    /// PostWebRequest turns an I/O failure into "", so a failed record is logged with "over:0" and
    /// is not tried again here.
    /// </summary>
    static void PostRecord(string url, string message)
    {
        string answer = PostWebRequest(url, message);
        LoggerHelper.Debug($"post url:{url} msg:{Describe(message)} over:{answer.Length}");
    }

    /// <summary>Posts a form and returns the answer; a failure goes to the log, and returns "".</summary>
    static string Post(string url, byte[] form, int timeoutMs)
    {
        // Only IOException becomes an empty answer; other exceptions, such as one for a malformed
        // address, reach the caller. An empty result can therefore mean a failure or a genuinely
        // empty answer.
        try
        {
            return Http.Send(url, form, Http.Form, timeoutMs);
        }
        catch (IOException e)
        {
            LoggerHelper.Debug($"post error url :{url}");
            LoggerHelper.Debug($"post error log error:{e.Message}");
            return "";
        }
    }

    /// <summary>Describes a record for the log by keys and lengths only: the values would identify the player.</summary>
    static string Describe(string record) =>
        string.Join(
            ' ',
            record
                .Split('&', StringSplitOptions.RemoveEmptyEntries)
                .Select(pair =>
                {
                    // Only the first "=" separates key and value, so further ones, such as Base64
                    // padding, count towards the length.
                    int equals = pair.IndexOf('=');
                    // "&userid=abc&zone=7" becomes "userid:3 zone:1". A piece without "=" shows
                    // only its length, since its text could be part of a value.
                    return equals < 0 ? pair.Length.ToString() : pair[..equals] + ":" + (pair.Length - equals - 1);
                })
        );
}
