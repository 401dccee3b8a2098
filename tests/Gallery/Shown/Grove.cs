/*
 * Plays a short visit to a 3D exploration map driven by Lua. Play opens the config database,
 * creates the Lua manager, loads the scene and waits for it, then runs Script. The script sets up
 * the map and adds the units only when the map reports that it is ready. Finally a pushed click
 * stands for a tap on the ground, which should send the rider there.
 */
using System.Collections;
using System.Numerics;
using Engine;
using kq.config;

namespace Gallery.Shown;

sealed class Grove : ClientScene
{
    /// <summary>The map lies flat, so a unit stands up from it: turned by its direction, then tipped a quarter turn.</summary>
    const string Script = """
        local map = GameObject.Find("Grove"):GetComponent("RpgSceenController")
        require "place/Facing"
        Facing.SetTrail(map, 89)
        rpg.RpgSceenController.CamLeftPosX, rpg.RpgSceenController.CamRightPosX = 5, 9
        map:InitRpgCtrl({ resid = "", lengthw = "", hw = "", dataid = "grove" }, { Scene3D = true, CamUpdateMove = true, onMapready = function()
          map:AddObjUnit(1, 1, 4, 7, 2, { heroid = 101, horseid = "pony" }).Transform.LocalEulerAngles = Facing.Euler(4, 89)
          local other = map:AddObjUnit(2, 2, 15, 3, 1.2, { heroid = 102, horseid = "" })
          other:ShowModel(true)
          map:MoveUnit(2, 7, 5)
          map:AddObjRpgNpc({ npcfg = { npctype = 9 }, itemcfg = { posid = 80003 }, resid = 301 }).Transform.LocalEulerAngles = Facing.Euler(12, 89)
          map:AddObjRpgNpc({ npcfg = { npctype = 7 }, itemcfg = { posid = 160008 } }).Transform.LocalEulerAngles = Facing.Euler(7, 89)
        end })
        """;

    public override string Name => "grove";
    public override string Shows => "an exploration map in 3D: tap the ground, and the rider goes there";
    public override float SettleTime => 4;

    protected override IEnumerator Play()
    {
        ConfigAsset.Instance.Open(FileUtilNew.GetPersisitPath() + "/data.db");
        Messenger.Broadcast(UILayerEvent.PLAY_TOUCH_SCREEN_EVENT);
        LuaUtil.DEBUG_LUA = true;
        var scripts = new GameObject("scripts").AddComponent<LuaManager>();
        bool loaded = false;
        // Loading ends in a callback, and Script looks up the "Grove" object by name, so it must
        // not run before the flag is set.
        kq.res.AssetLoader2.Instance!.LoadScene("scene/grove.vaskel", "grove", true, (_, _) => loaded = true);
        yield return Wait.Until(() => loaded);
        // Tolerates a scene without a main camera.
        Camera.Main?.GameObject.SetActive(false);
        yield return Wait.Seconds(0.3f);
        // The leading "=" makes Lua use the name as it stands in error messages.
        scripts.luaState!.Run(Script, "=grove");
        yield return Wait.Seconds(0.3f);
        // Given as shares of the screen, so it fits other resolutions: on 1000 x 600 it is (850,
        // 150). It comes after the wait, because the units are added in a callback.
        PushedInput.Click(new Vector2(Screen.Width * 0.85f, Screen.Height * 0.25f));
    }
}
