/// <summary>The clips of a sprite animation, as an asset that many objects share.</summary>
[LuaVisible, Authored]
public class F2AniInfoScriptable : EngineObject
{
    public List<string> aniNameList = [];

    /// <summary>The clips, one for each entry of <see cref="aniNameList"/>.</summary>
    public List<F2AniInfo> aniInfoList = [];
    public List<F2SpriteInfo> realSprList = [];
}
