namespace kq.anim;

/// <summary>Floating combat texts.</summary>
[LuaVisible("IPopTextPlayer")]
public interface IPopTextPlayer
{
    /// <param name="isAdd">A gain.</param>
    void AddUIPopText(string txt, Vector3 pos, bool isAdd);
}

public partial class PopTextPlayer : Component, IPopTextPlayer
{
    public void AddUIPopText(string txt, Vector3 pos, bool isAdd) => NotBuilt.Log();
}
