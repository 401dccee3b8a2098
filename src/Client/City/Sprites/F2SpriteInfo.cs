/// <summary>One frame of a sprite animation.</summary>
[LuaVisible, Authored]
public class F2SpriteInfo
{
    public Sprite? sprite;
    public bool flipX;
    public bool flipY;
}
