/*
 * Sends requests for models to a UIModel on a test element and checks which copies exist, how they
 * are placed and sorted, and which callbacks ran. A request is made first and FinishLoads then
 * brings its model in, so whatever stands between the two happens while the load is pending.
 * Listeners write their name, an id and a path into Calls, which makes the order of callbacks part
 * of the expected text. Pass moves time on, and CopiesBelow and CopiesInUse tell what is still
 * held.
 */
using System.Numerics;
using Engine;
using Xunit;

namespace Client.Tests.Models;

public class UIModelTests : PanelModelTest
{
    readonly UIModel view;

    public UIModelTests() => view = Element().AddComponent<UIModel>();

    [Fact]
    public void The_same_path_again_is_only_moved_and_calls_back_with_id_0()
    {
        // This load is still pending when another path is asked for. Its callback must be dropped
        // with it, so "replaced" is missing from the expected calls.
        view.ShowByPos("role/other", Zero, One, Unturned, Listener("replaced"));
        int id = view.ShowByPos("role/hero", Zero, One, Unturned, Listener("first"));
        Assert.Equal(id, view.ShowByPos("role/hero", new(1, 2, 3), One, Unturned, Listener("early")));
        FinishLoads();
        Assert.Equal(new Vector3(1, 2, 3), view.GetById(id)!.LocalPosition);
        Assert.Equal(id, view.ShowByPos("role/hero", Zero, One, Unturned, Listener("late")));

        // "early" joins a pending load and is called at once, with id 0 and no path yet. "first"
        // follows when the load ends, and "late" finds the model present, so it gets 0 with the
        // path.
        Assert.Equal("early '0' ''; first '1' 'role/hero'; late '0' 'role/hero'", Calls);
        Assert.Equal((12, Zero), (OrderOf(view.GetModelGo(0)), view.pos));
        Assert.Single(CopiesInUse());
    }

    [Fact]
    public void A_model_that_was_missing_is_shown_when_it_is_asked_for_again_after_its_download()
    {
        AllowMissingBundles();
        string file = new BundleFolder("res").FileOf("role/hero.vaskel");
        File.Move(file, file + ".away");
        int id = view.ShowByPos("role/hero", Zero, One, Unturned, Listener("missing"));
        FinishLoads();
        int errors = ErrorTexts.Count();
        // Ten steps of 0.5 add up to 5, more than the 4 that later suffice for a new attempt. The
        // error count must hold over that whole stretch.
        for (int step = 0; step < 10; step++) // a script that turns the model for longer than the pause
        {
            Pass(0.5f);
            Assert.Equal(id, view.ShowByPos("role/hero", Zero, One, Unturned));
            FinishLoads();
        }
        Assert.Equal(errors, ErrorTexts.Count());
        File.Move(file + ".away", file);
        Pass(4);
        view.ShowByPos("role/hero", Zero, One, Unturned, Listener("there"));
        FinishLoads();
        Assert.Equal(("there '1' 'role/hero'", 1), (Calls, CopiesBelow(view.Transform).Length));
    }

    [Fact]
    public void Added_models_sort_one_lower_and_go_one_by_one()
    {
        int first = view.AddByPos("role/hero", "", Zero, One, Unturned);
        int second = view.AddByPos("role/other", "axe_l", Zero, One, Unturned);
        FinishLoads();
        view.Remove(first);

        Assert.Equal(["role/other", "weapon2/axe_l"], CopiesBelow(view.Transform));
        // Added models sort at 11, one below the 12 of a shown model.
        Assert.All(view.GetById(second)!.GameObject.GetComponentsInChildren<Renderer>(), part => Assert.Equal(11, part.SortingOrder));
    }

    [Fact]
    public void A_new_list_gives_back_the_old_models_and_the_element_releases_all_callbacks()
    {
        var general = Listener("general");
        var horse = Listener("horse");
        view.ShowByPos2("role/other", Zero, One, Unturned, general);
        FinishLoads();
        Assert.Equal(0.54, view.scale.X, 0.001);

        view.ShowHorseByPos2("pony", Zero, One, Unturned, horse);
        FinishLoads();
        Assert.Equal(["horse/pony"], CopiesBelow(view.Transform));
        Assert.Equal((false, true), (general.IsSet, horse.IsSet));

        // The element is destroyed while this load is pending, so "too late" must not turn up in
        // Calls.
        view.AddByPos("role/hero", "", Zero, One, Unturned, Listener("too late"));
        EngineObject.Destroy(view.GameObject);
        FinishLoads();
        Assert.Equal((false, "general '0' 'role/other'; horse '1' 'pony'"), (horse.IsSet, Calls));
        Assert.Empty(CopiesInUse());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_model_that_arrives_under_another_dialog_waits_for_the_focus(bool autoHide)
    {
        view.autoHide = autoHide;
        // Show takes the scale before the position, the reverse of ShowByPos.
        view.Show("role/hero", One, Zero, Unturned);
        // The blur comes before the load ends, so the model arrives in a dialog without focus.
        // Only with autoHide does it start inactive.
        panel.BroadcastMessage("OnBlur");
        FinishLoads();
        Assert.Equal(!autoHide, view.GetModelGo(0)!.ActiveSelf);

        panel.BroadcastMessage("OnFocus");
        Assert.Equal((true, One), (view.GetModelGo(0)!.ActiveSelf, view.scale));
    }
}
