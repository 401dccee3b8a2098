/*
 * Plain data, visible to Lua, that says which battle to start; PVEScene accepts only the campaign
 * form and finds its map through sceneId.
 */
namespace kq.model
{
    /// <summary>What a battle is fought for and where.</summary>
    [LuaVisible("SceneInfo")]
    public class SceneInfo
    {
        public int dupID;

        /// <summary>The map.</summary>
        public int sceneId;
        public int stage;

        /// <summary>Kind of battle.</summary>
        public int tp;
        public uint stageState;
    }

    [LuaVisible("CampaignSceneInfo")]
    public class CampaignSceneInfo : SceneInfo
    {
        public int chapterID,
            compainID,
            battleID;
        public List<uint> selectUnits = [];
        /// <summary>
        /// True makes PVEScene.StartScene announce the battle to the scripts; false makes it open
        /// the battle panel directly.
        /// </summary>
        public bool introAnimation = true;
    }
}

namespace kq.battlescene
{
    [LuaVisible("SceneEnterData")]
    public class SceneEnterData
    {
        public int tp,
            dupID,
            mapID;
        public List<uint> selectHeros = [];
    }
}
