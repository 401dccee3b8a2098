/*
 * Checks how UIEffectLayer reuses one hero banner when requests overlap, repeat or are closed.
 * Each test sends requests through Show, lets the loads finish, and then reads the banner's text,
 * its alpha and the pooled models below j_pos. The Banner property also checks the count, because
 * it fails unless exactly one banner, active or not, is below the panel.
 */
using System.Numerics;
using Engine;
using Scripting;
using Xunit;

namespace Client.Tests.Models;

public class RageBannerTests : PanelModelTest
{
    const int Hero = 1;
    /// <summary>
    /// This id has lordFlag 1 and the model role/other, so the path of the shown model reveals
    /// which request won.
    /// </summary>
    const int Lord = 5;

    public RageBannerTests() => AllowMissingBundles(); // the font's bundle is missing

    NuqiEffectCtrl Banner => Assert.Single(panel.GetComponentsInChildren<NuqiEffectCtrl>(true));

    [Fact]
    public void Requests_during_the_load_make_one_banner_with_the_latest_values()
    {
        var first = Listener("first");
        Show(Hero, "", onload: first);
        Show(Lord, "Ze, the bold", onload: Listener("second"));
        FinishLoads();

        // The second request replaces the first while both wait for the same load. The first
        // listener is released without being called.
        Assert.Equal(("Ze, the bold", "second", false), (Banner.j_name.text, Calls, first.IsSet));
        // Copies are named like "prefab_role/other(Clone)", and CopiesBelow cuts this down to the
        // path.
        Assert.Equal(["role/other"], CopiesBelow(Banner.j_pos));
        // One above the panel's order of 10.
        Assert.Equal(11, OrderOf(Banner.j_pos.GameObject));
    }

    [Fact]
    public void A_model_that_arrives_for_an_earlier_setup_goes_back()
    {
        // The lord's model is pooled but the hero's is not, so the lord can be answered at once
        // while the hero's models of the earlier setup are still on their way.
        Warm("effect/E_UI_nuqijineng", "role/other");
        Show(Hero, "", partner: Hero);
        Show(Lord, "Ze");
        FinishLoads();

        Assert.Equal(["role/other"], CopiesBelow(Banner.j_pos));
        // The two copies are the banner and the lord's model. A third would be a late hero that
        // was not given back.
        Assert.Equal(2, CopiesInUse().Count);
    }

    [Fact]
    public void A_partner_stands_behind_and_stays_for_a_replay_only()
    {
        Show(Lord, "Ze", partner: Hero);
        FinishLoads();
        Pass(2);
        var partner = Banner.j_pos.GameObject.GetComponentsInChildren<BindPoint>().Single(rig => rig.Name.Contains("hero"));
        Assert.Equal(new Vector3(-0.8f, -0.3f, 1.1f), partner.Transform.LocalPosition);
        Assert.Equal(1, Banner.group.Alpha);

        // The same hero and name count as a replay: the alpha starts again at 0 and the partner
        // stays. A new name is a new setup and drops the partner.
        Show(Lord, "Ze");
        Assert.Equal((0, true), (Banner.group.Alpha, partner.Transform.IsChildOf(Banner.j_pos)));
        Show(Lord, "Renamed");
        Assert.Equal(["role/other"], CopiesBelow(Banner.j_pos));
        Show(Hero, "Renamed");
        Assert.Equal("hero", Banner.j_name.text);
        // No row has the id 99, so the stand is emptied and the partner is not shown either.
        Show(99, "", partner: Hero);
        Assert.Empty(CopiesBelow(Banner.j_pos));
    }

    [Fact]
    public void Only_its_hero_closes_it_also_while_it_loads_and_a_new_panel_gets_a_new_one()
    {
        Show(Hero, "");
        // The close request comes before the banner has loaded and still has to hold when it
        // arrives.
        layer.SkillShanClose("1");
        FinishLoads();
        Assert.False(Banner.GameObject.ActiveSelf);

        Show(Hero, "");
        layer.SkillShanClose("5");
        Assert.True(Banner.GameObject.ActiveSelf);

        // The banner goes with its parent, so the next request has to load a new one.
        EngineObject.DestroyImmediate(Banner.Transform.Parent!.GameObject);
        Show(Lord, "Ze");
        FinishLoads();
        Assert.Equal("Ze", Banner.j_name.text);
    }

    /// <summary>
    /// Each call makes a new element as the place, so a banner that is reused is also asked for at
    /// another target.
    /// </summary>
    void Show(int hero, string name, int partner = 0, LuaFunctionRef? onload = null) =>
        layer.CreateSkillShan($"{hero}", "1", name, 0, Element(), Zero, One, Unturned, onload, partner);
}
