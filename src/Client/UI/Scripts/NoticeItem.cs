using kq.res;

namespace uiext;

/// <summary>An element that the scripts' notice manager shows when there is something new.</summary>
[LuaVisible("NoticeItem")]
public sealed class NoticeItem : Component
{
    [Authored]
    public string id = "";

    protected override void OnCreated()
    {
        GameObject.SetActive(false);
        LuaManager.Instance?.CallFunVoid("NoticeManager.Register", this);
    }

    protected override void OnDestroyed() => LuaManager.Instance?.CallFunVoid("NoticeManager.Remove", this);
}
