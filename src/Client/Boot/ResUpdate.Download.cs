using System.Globalization;

/// <summary>The download of changed files before the login. Deferred packs come later, during play.</summary>
public partial class ResUpdate
{
    internal DownResThread? dThread;

    /// <summary>The player has agreed to the download's size, so a retry does not ask again.</summary>
    bool agreed;

    /// <summary>Whether a list was applied since the rows were last compared with the lists.</summary>
    bool listsChanged;

    IEnumerator DownRemoteFile(Outcome run)
    {
        ReportBIToolsUtil.onBIExternData("hotupdate", "6", "");
        List<VerData> toLoad = [];
        if (listsChanged || table.dbVer!.Any(row => row.Value.IsWaiting))
            yield return Watched(FollowLists(found => toLoad = found, run), run);
        toLoad.RemoveAll(data => string.IsNullOrEmpty(data.baseUrl));
        if (toLoad.Count == 0)
        {
            ReportBIToolsUtil.onBIExternData("hotupdate_result", "7", "pass");
            LoggerHelper.Debug("urllog no file need to download");
            yield break;
        }
        long kb = toLoad.Sum(data => (long)data.len) / 1024;
        float mb = kb / 1024f;
        float limit = float.TryParse(GameConfig.downMax, NumberStyles.Float, CultureInfo.InvariantCulture, out float value) ? value : 0;
        bool small = mb < limit;
        if (!small && !agreed)
        {
            AskForDownload(toLoad, mb >= 0.05f ? $"{mb:0.##}MB" : $"{kb:0.##}KB");
            while (!agreed)
                yield return null;
        }
        yield return DoDownLoad(toLoad, small ? "努力加载中..." : "", run);
        LoggerHelper.Debug("urllog end to download remote");
    }

    /// <summary>
    /// Finds the files that have to be fetched before the login, in the order of the lists, which is also the order in which patches are merged.
    /// Deletes the downloads that are of no use any more.
    /// </summary>
    IEnumerator FollowLists(Action<List<VerData>> found, Outcome run)
    {
        var step = new Outcome();
        bool isCurrent = !run.Failed;
        yield return OnWorker(
            () =>
            {
                DeleteUnfinished();
                var places = VersionLists.ReadPlaces();
                if (listsChanged)
                    DeleteLeftovers(places, isCurrent);
                found([.. table.FindRemote(deferred: false).OrderBy(data => places.GetValueOrDefault(data.id))]);
            },
            "follow lists error:",
            step
        );
        listsChanged &= step.Failed || !isCurrent;
        run.Failed |= step.Failed;
    }

    void AskForDownload(List<VerData> toLoad, string size)
    {
        if (Device.Network == NetworkKind.Carrier)
            MessageBox.ShowOKCancel(
                "本次更新大小" + size + "推荐使用WLAN下载，检测到您当前WLAN还未打开或连接，是否继续下载？",
                ShowDownLoad,
                toLoad,
                OnExit
            );
        else
            ShowBox("本次更新大小" + size + "，是否确认下载?", ShowDownLoad, toLoad, null);
    }

    void ShowDownLoad(object? toLoad)
    {
        agreed = true;
        MiniGameObj?.SetActive(true);
        if (ChannelConstant.ChannelId is "test" or "1")
            showUpdateList((List<VerData>)toLoad!);
    }

    IEnumerator DoDownLoad(List<VerData> toLoad, string tips, Outcome run)
    {
        const int Workers = 3;
        // nothing else runs yet that the download could slow down
        var down = dThread = new DownResThread(toLoad, Workers) { hideDown = tips != "", allspeed = true };
        for (int i = 0; i < Workers; i++)
            new Thread(down.Down) { IsBackground = true, Name = "update " + i }.Start(i);

        var recorder = new DownloadRecorder(table, down);
        while (!down.ready)
        {
            showInfo(tips != "" ? tips : $"正在玩命处理中({down.byterate:.##}KB/s)", down.percent);
            progressText.text = down.progressStr;
            if (down.HasLoaded && worker is not { IsCompleted: false })
                worker = Task.Run(recorder.TakeFinished);
            yield return null;
        }
        showInfo("加载数据中（此过程不消耗流量）", down.percent);
        progressText.text = down.progressStr;
        yield return null;
        if (down.needUpdateDb)
            yield return MergePatches(down);
        bool complete = false;
        yield return OnWorker(() => complete = recorder.Finish(), "record downloads error:", run);
        if (complete)
            showInfo("正在初始化游戏", 1);
        else
        {
            down.ShowFailList();
            diskFull |= down.IsDiskFull;
            run.Failed = true;
        }
        ReportBIToolsUtil.onBIExternData("hotupdate_result", "7", complete ? "ok" : "fail");
    }

    IEnumerator MergePatches(DownResThread down)
    {
        down.ready = false;
        new Thread(down.UpdateDbs) { IsBackground = true, Name = "table patches" }.Start();
        while (!down.ready)
        {
            showInfo("加载数据中（此过程不消耗流量）", down.percentUpdateDb);
            progressText.text = down.progressUpdateDbStr;
            yield return null;
        }
    }
}
