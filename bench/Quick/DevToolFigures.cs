/*
 * Compares the frame time of one world in two states: with the battle window closed and with it
 * open. Frames builds that world with the tool components, lets a Lua script fill the battle log,
 * sets the window's state and times World.Step after a warm-up. Both figures use the same content,
 * so the window's state is what separates them.
 */
using Engine;

namespace Bench.Quick;

/// <summary>What the developer tools cost in a frame, without the graphics card's part.</summary>
internal static class DevToolFigures
{
    private const float Frame = 1 / 30f;
    /// <summary>
    /// At 1/30 of a second a frame, this is 50 seconds of world time.
    /// </summary>
    private const int WarmUp = 1500;

    /// <summary>
    /// Heroes alternate between sides 2 and 1, starting with id 1 on side 2. The 10,000 log lines
    /// go round the ten heroes: i = 9 names hero 10 and i = 10 names hero 1.
    /// </summary>
    private const string LongBattle = """
        FightUtil.OpenDebug(true)
        FightUtil.InitData { battleId = 1 }
        for id = 1, 10 do FightUtil.AddHero { id = id, side = 1 + id % 2, name = 'hero', hp = 50, maxHp = 100 } end
        for i = 1, 10000 do FightUtil.AddFightInfo { time = i, type = 3, id = 1 + i % 10, skillId = 1001, damage = i } end
        """;

    public static readonly Figure[] All =
    [
        new("a whole frame of a world with the developer tools, all closed", 1.3, "µs", () => Frames(open: false) / 1000),
        new("a frame with the battle window open on 10,000 lines", 0.2, "ms", () => Frames(open: true) / 1e6),
    ];

    private static Reading Frames(bool open)
    {
        Figure.EmptyWorld();
        Folders.Persistent = "artifacts/bench"; // the window keeps its toggles in the preferences
        UpwardCalls.Connect();
        var root = new GameObject("Root");
        root.AddComponent<AutoTest>();
        root.AddComponent<UITest>();
        root.AddComponent<RecordPlayerAction>();
        root.AddComponent<ShowErrorLog>();
        GameObject.NewElement("FPS").AddComponent<kq.view.FPS>();
        root.AddComponent<LuaManager>().luaState!.Run(LongBattle);
        // Can be read only after the script above has run with the tools in place; the cast relies
        // on a window being there.
        var window = (Fight1DebugMono)BattleSceneController.fightMono!;
        window.isFull = true;
        window.isOpenDebug = open;
        return Figure.Nanoseconds(
            frames =>
            {
                for (int i = 0; i < frames; i++)
                    World.Step(Frame);
            },
            WarmUp
        );
    }
}
