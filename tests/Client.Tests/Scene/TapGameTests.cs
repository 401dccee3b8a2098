/*
 * Plays LittleGame without a screen: the constructor builds the panel, the item template and the
 * digit images by hand, and the tests click on the items that the game brings out as time passes.
 * The shown combo is read back from the sprites of the active digits, so the ten digit sprites
 * have to be registered before the first tap.
 */
using Engine;
using Xunit;

namespace Client.Tests.Scene;

public class TapGameTests : SceneTest
{
    readonly LittleGame game;

    public TapGameTests()
    {
        StartServices(ui =>
            ui.Add("atlasnew/peakui.vaskel", [], m => m.AddSprites([.. Enumerable.Range(0, 10).Select(i => "DFDJ_dfdj" + i)]))
        );
        var panel = GameObject.NewElement("Panel");
        panel.AddComponent<Timer2Runner>();
        game = panel.AddComponent<LittleGame>();
        game.itemModel = GameObject.NewElement("Item");
        game.popObj = GameObject.NewElement("Combo", panel.Transform);
        game.scoreItems =
        [
            .. Enumerable.Range(0, 4).Select(_ => GameObject.NewElement("Digit", game.popObj.Transform).AddComponent<Image>()),
        ];
    }

    /// <summary>
    /// A sprite's name ends in its digit, so the active images joined give the shown number, or an
    /// empty text if none is active.
    /// </summary>
    string Combo => string.Concat(game.scoreItems.Where(digit => digit.IsActive).Select(digit => digit.Sprite!.Name[^1]));

    [Fact]
    public void Hearts_in_a_row_show_a_combo_and_a_bomb_ends_it()
    {
        Assert.Equal(["", "1", "2", "", "", "1"], new[] { false, false, false, true, false, false }.Select(TapNext));
        // The tap raises the count to 98766, and the combo is one less, 98765; the four images
        // hold its first four digits.
        game.curClickTimes = 98_765;
        Assert.Equal("9876", TapNext(bomb: false));
    }

    [Fact]
    public void An_item_takes_one_tap_expires_and_comes_again_with_its_effects()
    {
        game.boomWeight = 0;
        game.bornTime = 5000;
        StepUntil(() => game.allItems.Values.Any(item => item.eObj != null));
        var item = game.allItems[1];
        Tap(item);
        Tap(item);
        StepUntil(() => item.eObj2 != null);
        Assert.Equal((1, false, true), (game.curClickTimes, item.eObj!.ActiveSelf, item.eObj2!.ActiveSelf));
        Assert.False(item.clickObj.GetComponent<CanvasGroup>()!.BlocksRaycasts); // the neighbours take the taps while it bursts
        Pass(1.3f);
        Assert.False(item.clickObj.ActiveSelf);

        while (game.allItems.Count == 0)
            Pass(0.05f);
        Assert.True(item.eObj.ActiveInHierarchy && !item.eObj2.ActiveSelf && item.clickObj.GetComponent<CanvasGroup>()!.BlocksRaycasts);
        // Together with the 0.4 seconds below this brackets the life of an untapped item: there
        // after 2.9 seconds, gone after 3.3.
        Pass(2.9f);
        Assert.Equal([item], game.allItems.Values);
        Pass(0.4f);
        Assert.Empty(game.allItems);
    }

    [Fact]
    public void Without_an_item_template_the_game_says_so_once()
    {
        ExpectError("has no itemModel");
        game.itemModel = null;
        Pass(2);
        Assert.Single(Errors);
    }

    static void Tap(ItemInfo item) => item.listener.OnPointerClick(new PointerEventData());

    string TapNext(bool bomb)
    {
        // Weight 100 stands for bombs only and 0 for none. The pass gives such an item time to
        // appear, as First throws if there is none.
        game.boomWeight = bomb ? 100 : 0;
        Pass(0.4f);
        Tap(game.allItems.Values.First(item => item.isBoom == bomb && !item.IsTapped));
        return Combo;
    }
}
