namespace kq.model;

/// <summary>The start data of a battle: its kind, its map and its stage.</summary>
[LuaVisible("SceneInfo")]
public class SceneInfo
{
    public int dupID;

    /// <summary>The id of the map's row.</summary>
    public int sceneId;
    public int stage;

    /// <summary>One of <see cref="kq.model.eCallBattleType"/>.</summary>
    public int tp;

    /// <summary>The stage that the battle is in.</summary>
    public uint stageState;
}
