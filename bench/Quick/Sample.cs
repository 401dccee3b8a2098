/*
 * Drives the game through its own scripts: PlayUntil steps frames until a Lua condition holds, and
 * EnterCourt uses it to wait for each stage before it calls into the next.
 */
using System.Diagnostics;
using Engine;

namespace Bench.Quick;

/// <summary>Plays the real game with the sample content, at 30 frames a second. Needs a <see cref="Walks.Home"/>.</summary>
internal static class Sample
{
    const float Frame = 1 / 30f;

    public static void EnterCourt()
    {
        BuiltinFiles.Start();
        PlayUntil("LoginPanel ~= nil");
        Run("LoginPanel.OnStart()");
        PlayUntil("SelectRolePanel ~= nil and SelectRolePanel.characterId ~= nil");
        Run("Net.Enter(SelectRolePanel.characterId)");
        PlayUntil("Place.name == 'court' and MainCityCtrl.instance ~= nil and MainUI ~= nil");
    }

    public static object?[]? Run(string code) => LuaManager.Instance?.luaState?.Run(code, "=bench");

    /// <summary>Without waiting between them.</summary>
    public static void PlayFrames(int count)
    {
        for (int frame = 0; frame < count; frame++)
            World.Step(Frame);
    }

    public static void PlayUntil(string condition)
    {
        var clock = Stopwatch.StartNew();
        for (int frame = 1; ; frame++)
        {
            World.Step(Frame);
            // Without a script host Run gives null, which fails this pattern just as false does,
            // so the wait goes on.
            if (Run("return " + condition) is [true])
                return;
            if (clock.Elapsed.TotalSeconds > 60)
                throw new TimeoutException(condition);
            // Sleeps until the frame is due: frame 3 is due at 0.1 s, so after 0.08 s it waits
            // 0.02 s. A late frame does not wait.
            Thread.Sleep(TimeSpan.FromSeconds(Math.Max(0, frame * Frame - clock.Elapsed.TotalSeconds)));
        }
    }
}
