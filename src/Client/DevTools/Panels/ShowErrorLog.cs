using System.Text;

/// <summary>The in-game log panel: collects the texts of "LOG_UPDATE" and shows the newest ones that contain the search text.</summary>
[Authored]
public class ShowErrorLog : Component
{
    const int MAX_LOGS = 1000;
    const int MAX_SHOW_LOGS = 15;

    public Button? showBtn;
    public Button? guideBtn;
    public Button? clearBtn;
    public Button? logSwitch;
    public Text? guideText;
    public Text? battleBtnText;
    public Text? logMsg;
    public InputField? filter;

    /// <summary>Holds the view of the log.</summary>
    public GameObject? cont;

    /// <summary>The collected texts, oldest first.</summary>
    internal readonly List<string> logs = [];
    readonly List<string> loginLogs = [];

    /// <summary>Whether the log is wanted on the screen.</summary>
    bool showlog = true;
    bool started;

    /// <summary>Shows or hides the log.</summary>
    [Callable]
    public void isShowMsg()
    {
        if (!DeveloperSwitch.IsOn || cont == null)
            return;
        showlog = !showlog;
        bool shown = !cont.ActiveSelf;
        cont.SetActive(shown);
        filter?.GameObject.SetActive(shown);
        if (shown)
            UpdateMsg(logs);
    }

    /// <summary>Adds a line to the separate list of login lines, and shows that list in the log's place.</summary>
    [Callable]
    public void onShowLoginLog(string text)
    {
        if (!DeveloperSwitch.IsOn || logMsg == null)
            return;
        loginLogs.Add(text);
        if (loginLogs.Count > MAX_LOGS)
            loginLogs.RemoveAt(0);
        UpdateMsg(loginLogs);
        if (showlog)
            cont?.SetActive(true);
    }

    [Callable]
    public void OnFilterChange() => UpdateMsg(logs);

    /// <summary>Clears the view but keeps the collected texts, which show again when the next text arrives.</summary>
    [Callable]
    public void onClearBtnClick() => logMsg?.text = "";

    [Callable]
    public void onShowGuide()
    {
        LuaManager.Instance?.CallFunVoid("GuideListenerPanel.CloseGuide");
        guideBtn?.GameObject.SetActive(false);
    }

    [Callable]
    public void onLogSwitch() { }

    protected override void OnCreated() => Messenger.AddListener<string>(ClientEventType.LOG_UPDATE, OnShowErrorLog);

    protected override void OnStart()
    {
        started = true;
        showBtn?.OnClick.AddListener(isShowMsg);
        guideBtn?.OnClick.AddListener(onShowGuide);
        clearBtn?.OnClick.AddListener(onClearBtnClick);
    }

    protected override void OnDestroyed() => Messenger.RemoveListener<string>(ClientEventType.LOG_UPDATE, OnShowErrorLog);

    void OnShowErrorLog(string? text)
    {
        if (!DeveloperSwitch.IsOn || (started && logMsg == null))
            return;
        if (logs.Count > MAX_LOGS)
            logs.RemoveAt(0);
        logs.Add(text ?? "");
        if (started)
            UpdateMsg(logs);
    }

    /// <summary>
    /// Shows the texts that contain the search text, newest first. The lines are numbered downwards from the length of the unfiltered list,
    /// or from <see cref="MAX_SHOW_LOGS"/> if that is less.
    /// </summary>
    void UpdateMsg(List<string> texts)
    {
        string wanted = filter?.Text ?? "";
        var shown = new StringBuilder();
        int number = Math.Min(texts.Count, MAX_SHOW_LOGS);
        for (int i = texts.Count - 1; i >= 0 && number > 0; i--)
            if (texts[i].Contains(wanted))
                shown.Append($"\n<color=#00ff00>{number--}</color>--{texts[i]}");
        logMsg?.text = shown.ToString();
    }
}
