// The gesture that shows and hides the overlay, and its three windows: main (small or full), log and properties.
public partial class Fight1DebugMono
{
    /// <summary>
    /// Stores whether the overlay is open, as 1 or 0. The next two are prefixes for the keys of the
    /// filter switches; changing any of the three loses the user's saved choice.
    /// </summary>
    const string Cache_Key = "Fight1Debug";
    const string Info_Type_Cache = "Fight1Debug.EDebugInfoType.";
    const string Info_Level_Cache = "Fight1Debug.EDebugInfoLevel.";

    /// <summary>
    /// The ids must differ, since two windows can be open at once. The small and the full layout
    /// share the first.
    /// </summary>
    const int WND_ID = 9749;
    const int ERROR_WND_ID = 9750;
    const int PROP_WND_ID = 8217;
    const int EDGE_X = 16;
    const int EDGE_Y = 8;
    const string WIN_NAME = "战斗一调试窗口";
    const int FontSize = 20;
    /// <summary>
    /// Both scroll lists give each row this fixed height, so the texts drawn in them must not
    /// contain line breaks.
    /// </summary>
    const int RowHeight = 24;

    /// <summary>The least time in seconds between two toggles of the overlay by the gesture.</summary>
    const float CoolDown = 2;

    /// <summary>Whether the overlay is shown.</summary>
    public bool isOpenDebug;

    /// <summary>Whether the full layout is shown, which has the property window; the small layout has the log window.</summary>
    public bool isFull;
    /// <summary>
    /// Takes effect only in the small layout, although the button that switches it is in both.
    /// </summary>
    public bool isOpenError;
    /// <summary>
    /// Takes effect only in the full layout.
    /// </summary>
    public bool isOpenProp;

    /// <summary>
    /// ReadSwitches sets both. The line filter of cFightData reads them, so it has to run before
    /// the first line is added.
    /// </summary>
    internal StoredSwitches<EDebugInfoType> typeSwitches;
    internal StoredSwitches<EDebugInfoLevel> levelSwitches;

    /// <summary>When the overlay was last shown or hidden.</summary>
    float coolDownTime;
    /// <summary>
    /// Unlike the other rectangles, which are computed from the screen on each use, this one is
    /// kept, because OnGUI stores the window's new position in it.
    /// </summary>
    Rect rcPropWindow = new(0.2f * Screen.Width, Screen.Height / 16, 0.4f * Screen.Width, Screen.Height / 2);

    static Rect rcFullWindow => new(EDGE_X, EDGE_Y, Screen.Width - 2 * EDGE_X, Screen.Height - 2 * EDGE_Y);
    static Rect rcSmallWindow => new(0.6f * Screen.Width, EDGE_Y, 0.4f * Screen.Width - EDGE_X, Screen.Height / 8 - EDGE_Y);
    /// <summary>
    /// Ends where the small window begins, so the two do not overlap: on a screen 1920 wide it
    /// spans 16 to 1152, and the small window starts at 0.6 * 1920 = 1152.
    /// </summary>
    static Rect rcErrorWindow => new(EDGE_X, EDGE_Y, 0.6f * Screen.Width - EDGE_X, Screen.Height - EDGE_Y);

    /// <summary>Whether the gesture that toggles the overlay is held: both mouse buttons, or three fingers.</summary>
    static bool IsGestureMade => (DebugGui.MouseHeld(0) && DebugGui.MouseHeld(1)) || Input.TouchCount >= 3;

    /// <summary>
    /// Toggles the overlay while the gesture is held, but not in every frame: after a toggle at
    /// 10.0 seconds the next is possible only after 12.0. A gesture held longer than that toggles
    /// again.
    /// </summary>
    protected override void OnUpdate()
    {
        if (!IsGestureMade || Time.Now - coolDownTime <= CoolDown)
            return;
        coolDownTime = Time.Now;
        SetOpen(!isOpenDebug);
    }

    protected override void OnGUI()
    {
        if (!isOpenDebug)
            return;
        DebugGui.Window(WND_ID, isFull ? rcFullWindow : rcSmallWindow, WIN_NAME, WindowFunc, pinned: true);
        if (isFull && isOpenProp)
            rcPropWindow = DebugGui.Window(PROP_WND_ID, rcPropWindow, "属性", PropFunc);
        if (!isFull && isOpenError)
            DebugGui.Window(ERROR_WND_ID, rcErrorWindow, "日志", ErrorFunc, pinned: true);
    }

    void ReadSwitches()
    {
        SetOpen(Prefs.GetInt(Cache_Key) != 0);
        typeSwitches = new(Info_Type_Cache);
        levelSwitches = new(Info_Level_Cache);
    }

    /// <summary>
    /// Changes the field and the stored setting together; assigning isOpenDebug directly would be
    /// forgotten at the next start.
    /// </summary>
    void SetOpen(bool open)
    {
        isOpenDebug = open;
        Prefs.SetInt(Cache_Key, open ? 1 : 0);
    }

    /// <summary>
    /// Without a battle the window stays empty. Otherwise the battle's OnGUI looks at isFull and
    /// calls back into FullWin or SmallWin.
    /// </summary>
    void WindowFunc() => fightData?.OnGUI();

    void SmallWin(cFightData battle)
    {
        using (DebugGui.Horizontal())
        {
            Label("小窗");
            OperateButton(battle);
        }
        DrawStatus(battle);
    }

    void FullWin(cFightData battle)
    {
        using (DebugGui.Horizontal())
        {
            DrawHeading(battle);
            OperateButton(battle);
        }
        DebugGui.Space(10);
        using (DebugGui.Horizontal())
        {
            battle.leftSide.OnGUI();
            battle.rightSide.OnGUI();
        }
        DrawSearch(battle);
        DrawSwitches(battle, levelSwitches, FightDebugWords.LevelLabel);
        DrawSwitches(battle, typeSwitches, FightDebugWords.TypeLabel);
        // Taken after the search field and the switches, which may have rebuilt the list in this
        // same pass, so the count matches the rows.
        var lines = battle.shownInfos;
        // The list has the oldest line first and is shown from its end: of 5 lines, row 0 shows
        // index 4, the newest.
        battle.scrollPos = DebugGui.ScrollList(battle.scrollPos, 0, 0, lines.Count, RowHeight, i => lines[^(i + 1)].OnGUI());
    }

    static void DrawHeading(cFightData battle)
    {
        using var column = DebugGui.Vertical();
        // The width leaves 450 for the buttons beside the heading, which take 380 together.
        Label("战斗ID：" + battle.battleId, rcFullWindow.Width - 450);
        Label("战斗类型：" + FightDebugWords.BattleType(battle.battleType));
        Label("副本ID：" + battle.dupId);
        Label("攻击类型：" + FightDebugWords.AttackType(battle.attackType));
    }

    void OperateButton(cFightData battle)
    {
        if (DebugGui.Button("日志窗口", 80))
            isOpenError = !isOpenError;
        if (DebugGui.Button("输出日志", 100))
        {
            // The battle is paused before the file is written and remains so until a button
            // resumes or replays it.
            CallScript("pauseBattle");
            OpenFolder(battle.WriteLogFile());
        }
        if (DebugGui.Button("重播", 50))
            CallScript("reliveBattle");
        if (DebugGui.Button("继续", 50))
            CallScript("continueBattle");
        if (DebugGui.Button("暂停", 50))
            CallScript("pauseBattle");
        if (DebugGui.Button(isFull ? "缩小" : "放大", 50))
            isFull = !isFull;
    }

    static void DrawStatus(cFightData battle)
    {
        // Only script lines of the level Error set this, not captured log messages, and it stays
        // set until the lines are cleared.
        if (battle.hasError)
            Label("有报错信息，请输出日志联系程序！", level: EDebugInfoLevel.Error);
        else
            Label("正常战斗中...", level: EDebugInfoLevel.Server);
    }

    static void DrawSearch(cFightData battle)
    {
        using var row = DebugGui.Horizontal();
        Label("关键字筛选：", 100);
        string key = DebugGui.TextField(battle.searchKey, 300);
        // Filtering goes through all lines, so it runs only when the text has changed and not in
        // every frame.
        if (key != battle.searchKey)
        {
            battle.searchKey = key;
            battle.FilterAgain();
        }
        Label("", 50);
        DrawStatus(battle);
    }

    /// <summary>Draws a toggle for each value of the enumeration but the last, Max.</summary>
    static void DrawSwitches<T>(cFightData battle, StoredSwitches<T> switches, Func<T, string> label)
        where T : struct, Enum
    {
        using var row = DebugGui.Horizontal();
        // The values come sorted by number, so Max must stay the highest. A value added after it
        // would get no toggle, and Max would get one.
        foreach (var kind in Enum.GetValues<T>()[..^1])
        {
            if (DebugGui.Toggle(switches[kind], label(kind)) == switches[kind])
                continue;
            // The switch must change before FilterAgain, which reads it to decide on each line.
            switches[kind] = !switches[kind];
            battle.FilterAgain();
        }
    }

    void PropFunc()
    {
        if (fightData is not { } battle)
            return;
        var unit = battle.curSelectUnit;
        using (DebugGui.Horizontal())
        {
            // Leaves 74 for the close button, which is 50 wide. Until a unit is selected, that
            // button is all the window shows.
            if (unit != null)
                Label($"[{unit.id}] [{unit.name}]", rcPropWindow.Width - 74, EDebugInfoLevel.Server);
            if (DebugGui.Button("关闭", 50))
                isOpenProp = false;
        }
        if (unit != null)
            battle.propScrollViewPos = DebugGui.ScrollView(battle.propScrollViewPos, 0, 0, unit.DrawProperties, bothBars: false);
    }

    void ErrorFunc()
    {
        if (fightData is not { } battle)
            return;
        using (DebugGui.Horizontal())
        {
            DrawLogToggle(battle, ref battle.logToggle, "Log");
            DrawLogToggle(battle, ref battle.warningToggle, "Warning");
            DrawLogToggle(battle, ref battle.errorToggle, "Error");
            // Opens the folder of the general log, not of the file that WriteLogFile creates for a
            // battle.
            if (DebugGui.Button("【日志文件】"))
                OpenFolder(LoggerHelper.LogWriter.LogPath);
            if (DebugGui.Button("【关闭窗口】"))
                isOpenError = false;
        }
        var rows = battle.shownLogRows;
        battle.errorPos = DebugGui.ScrollList(battle.errorPos, 0, 0, rows.Count, RowHeight, DrawRow);

        void DrawRow(int index)
        {
            // Reading from the end puts the newest message on top. Each message was stored with
            // its rows reversed, so they come out in order: A2, A1, B2, B1 is shown as B1, B2, A1,
            // A2.
            var (text, level) = rows[^(index + 1)];
            Label(text, level: level);
        }
    }

    /// <summary>
    /// The toggle comes by reference, so the battle's own field has its new value when FilterAgain
    /// reads it.
    /// </summary>
    static void DrawLogToggle(cFightData battle, ref bool on, string text)
    {
        if (DebugGui.Toggle(on, text) == on)
            return;
        on = !on;
        battle.FilterAgain();
    }

    static void Label(string text, float width = 0, EDebugInfoLevel level = EDebugInfoLevel.Default) =>
        DebugGui.Label(text, FightDebugWords.LevelColor(level), FontSize, width);

    /// <summary>
    /// Does nothing while there is no LuaManager instance.
    /// </summary>
    static void CallScript(string function) => LuaManager.Instance?.CallFunVoid("CombatSceneHandle." + function);

    static void OpenFolder(string folder) => Device.OpenUrl(FileUtilNew.FileAddress(folder));
}
