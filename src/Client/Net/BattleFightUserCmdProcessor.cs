using System.Text;
using Common;
using CommonLib.zlib;

/// <summary>Replays battle videos: their commands reach the scripts as if they had just been received.</summary>
public class BattleFightUserCmdProcessor : BaseCmdProcessor
{
    const uint SiegeVideo = 12;

    readonly BattleRecords transfer = new() { Dropped = ShowFailure };
    (ulong Id, byte[] Records)? lastVideo;

    public BattleFightUserCmdProcessor()
    {
        On<stVideoResponsData>(OnVideoResponsData);
        Messenger.AddListener(ClientEventType.GET_LAST_VIDEO_BATTLE, OnLastVideo);
    }

    public static IBattleStatistics? Statistics { get; set; }

    [Inject]
    public IDataRepository _dataRepo { get; set; }

    void OnVideoResponsData(stVideoResponsData cmd)
    {
        if (GameConfig.isGSToolsOpen)
            return;
        if (cmd.videoType == SiegeVideo)
        {
            if (ZlibUtil.Decompress(cmd.data ?? [], BattleRecords.MostInflated) is not { } text)
            {
                ShowFailure();
                throw new InvalidDataException("The siege video cannot be inflated.");
            }
            LuaManager.Instance?.CallFunVoid("F2ReplayData.SetDecomData", Encoding.UTF8.GetString(text), cmd.videoID);
            return;
        }
        Prepare(cmd.videoID);
        if (transfer.Add(cmd.videoID, cmd.part, cmd.total, cmd.data) is { } records)
        {
            lastVideo = (cmd.videoID, records);
            Replay(records);
        }
        LoggerHelper.Debug($"battle1 video id {cmd.videoID}");
    }

    /// <summary>Shows the last whole video again.</summary>
    void OnLastVideo()
    {
        if (lastVideo is not var (id, records))
        {
            Log.Error("no fond lastdata");
            ShowFailure();
            return;
        }
        Messenger.Broadcast(SceneEventType.SCENE_QUITE_COMPLETE);
        if (GameConfig.isGSToolsOpen)
            return;
        Prepare(id);
        Replay(records);
    }

    static void ShowFailure() => PlayerNotices.ShowTip?.Invoke("战斗录像获取失败");

    static void Prepare(ulong id)
    {
        LuaManager.Instance?.CallFunVoid("BattleFightUserCmdProcessor.SetVideo", id);
        Messenger.Broadcast(UILayerEvent.HIDE_TOUNCH);
    }

    /// <summary>
    /// Hands all records of a replay either to the statistics or to the scripts. The choice is made once, since the statistics may stop
    /// taking replays before the last record.
    /// </summary>
    static void Replay(byte[] records)
    {
        try
        {
            if (Statistics is { TakesReplays: true } counter)
                BattleRecords.Walk(
                    records,
                    (byCmd, byParam, body) => counter.ProcessCmd(byCmd, byParam, new MemoryStream(body.Array!, body.Offset, body.Count))
                );
            else
                ReplayToScripts(records);
        }
        catch (InvalidDataException)
        {
            ShowFailure();
            throw;
        }
    }

    /// <summary>Hands the records to the scripts, going on after a record that fails. Only the first failure is logged.</summary>
    static void ReplayToScripts(byte[] records)
    {
        bool hasFailed = false;
        BattleRecords.Walk(records, Give);

        void Give(byte byCmd, byte byParam, ArraySegment<byte> body)
        {
            var cmd = new ByteCmd
            {
                cmdVal = byCmd,
                paramVal = byParam,
                data = [.. body],
            };
            if (ServerHandler.GiveToScripts(cmd) is not { } failure || hasFailed)
                return;
            hasFailed = true;
            LuaManager.LogFailure(failure);
        }
    }
}
