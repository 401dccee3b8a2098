using Fight1Cmd;

/// <summary>The panel from which a tester starts a run of battles. The report arrives in the log.</summary>
[Authored]
public class StatisticsStarter : Component
{
    /// <summary>The field for the number of battles; anything but a number above 1 means one.</summary>
    public InputField? count;

    /// <summary>
    /// The field for the argument of "CombatSceneHandle.SendGmBattle": a whole number is passed as a number, anything else as text.
    /// </summary>
    public InputField? argument;

    [Callable]
    public void StartRun()
    {
        if (!DeveloperSwitch.IsOn)
            return;
        int battles = int.TryParse(count?.Text, out int asked) ? Math.Max(1, asked) : 1;
        string typed = argument?.Text ?? "";
        object value = int.TryParse(typed, out int number) ? number : typed;
        LoggerHelper.ShowLogLocal = true; // else the report, an error line, would not reach the log panel
        DataAnalysis.GetInstance().Init();
        Fight1CmdHandler.Instance.OnEnterFight(Fight1CmdHandler.HeroBattle, battles, value);
    }
}
