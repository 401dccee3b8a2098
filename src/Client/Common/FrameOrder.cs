/// <summary>The order of updates within a frame; components without a place of their own follow in creation order.</summary>
public static class FrameOrder
{
    public const int ReceivedCommands = -100;
    public const int IdTimers = -90;

    /// <summary>The handler timers run after the received commands: a kick-out must be seen before the loss of the connection.</summary>
    public const int HandlerTimers = -80;
    public const int Root = -70;
    public const int CombatClock = -60;
    public const int BattleScene = -50;
}
