/*
 * Carries plain numbers and the chosen heroes to a scene; the hero list starts empty, not null.
 */
namespace kq.battlescene;

[LuaVisible("SceneEnterData")]
public class SceneEnterData
{
    public int tp;
    public int dupID;
    public int mapID;
    public List<uint> selectHeros = [];
}
