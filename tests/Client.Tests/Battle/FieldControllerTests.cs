/*
 * Checks the darkness `hei` and the flash layer `shan` of a battle's map by reading
 * "_Transparency" from their materials. Requests come through scripts or straight to the
 * controller, then Pass runs the fades. The last test checks how a change of the window's focus
 * reaches listeners and scripts.
 */
using Engine;
using Xunit;

namespace Client.Tests.Battle;

public class FieldControllerTests : FieldTest
{
    [Fact]
    public void The_darkness_fades_by_frames_and_a_second_request_starts_it_again()
    {
        Do("FightUtil.BattleToGray(0x101, true)");
        Pass(0.1f, frame: 0.01f);
        Do("FightUtil.BattleToGray(0x201, true)");
        Pass(1, frame: 0.1f);
        // Ten frames since the second request give 0.2, or 0.02 a frame; without the restart, the
        // first ten would count too.
        Assert.Equal(0.2f, Opacity(Field.hei), 0.021f);
        Pass(2);
        Assert.Equal(0.6f, Opacity(Field.hei), 0.021f);

        Field.openGray(true);
        Field.openGray(false);
        Assert.Equal(0.6f, Opacity(Field.hei));
        Pass(2);
        Assert.Equal(0, Opacity(Field.hei), 0.021f);
    }

    /// <summary>
    /// Each character is one sample: white, black, or a dot for a clear layer. A flash takes five
    /// tenths.
    /// </summary>
    [Theory]
    [InlineData(0, "..........")]
    [InlineData(1, "wbbbw.....")]
    [InlineData(2, "wbbbwwbbbw")]
    public void A_flash_sequence_alternates_and_leaves_the_field_dark(int count, string tenths)
    {
        Field.openShan(count);
        // Samples fall in the middle of each tenth, away from the changes of colour.
        Pass(0.05f, frame: 0.002f);
        string seen = "";
        while (seen.Length < tenths.Length)
        {
            char colour = Field.shan!.SharedMaterial!.Color == Color.White ? 'w' : 'b';
            seen += Opacity(Field.shan) == 0 ? '.' : colour;
            Pass(0.1f, frame: 0.002f);
        }
        Assert.Equal((tenths, 0, 0.6f), (seen, Opacity(Field.shan), Opacity(Field.hei)));
    }

    [Fact]
    public void Ending_the_forced_black_stops_all_and_clears_both_layers()
    {
        Do("FightUtil.BattleForceToGray(true)");
        Pass(0.6f);
        Assert.Equal(0.6f, Opacity(Field.shan));
        Field.openShan(3);
        Field.openGray(true);
        Pass(0.2f);
        Do("FightUtil.BattleForceToGray(false)");
        // Outlasts the three flashes, so one that was not stopped would show.
        Pass(2);
        Assert.Equal((0, 0), (Opacity(Field.hei), Opacity(Field.shan)));
    }

    [Fact]
    public void A_quit_in_the_dark_leaves_the_shared_materials_as_they_were()
    {
        // Held from before the quit, as the values must be checked after it.
        var darkness = Field.hei!.SharedMaterial!;
        var backdrop = Field.BgItems![0]!.SharedMaterial!;
        Field.toGray(true);
        Field.openShan(0);
        Assert.Equal(1, backdrop.GetFloat("_LuminosityAmount"));
        QuitBattle();
        Assert.Equal((0, 0), (darkness.GetFloat("_Transparency"), backdrop.GetFloat("_LuminosityAmount")));
        Assert.Null(BattleSceneController.instance);
    }

    [Fact]
    public void The_focus_pauses_and_continues_once_each_though_a_script_fails()
    {
        ExpectError("no pause today");
        Do(
            """
            calls = {}
            CombatSceneHandle = {
              pauseBattle = function() table.insert(calls, 'pause') error('no pause today') end,
              continueBattle = function() table.insert(calls, 'continue') end,
            }
            """
        );
        // Drops the messages of the battle's start.
        Heard.Clear();
        foreach (bool focused in (bool[])[false, true])
        {
            PushedInput.Focus(focused);
            Pass(0.2f);
        }
        // The script's error must not stop the message, nor the later continue.
        Assert.Equal(["battle.pause", "battle.continue"], Heard);
        Assert.Equal("pause continue", Do("return unpack(calls)"));
    }

    static float Opacity(Renderer? layer) => layer!.SharedMaterial!.GetFloat("_Transparency");
}
