namespace kq.anim;

public partial class PopTextPlayer : Component, IPopTextPlayer
{
    public Action<Transform> ReleaseCallback
    {
        set => throw new NotImplementedException();
    }

    public void AddUIPopText(string txt, Vector3 pos, bool isAdd) => NotBuilt.Log();

    public void AddPopText(string txt, Vector3 pos, ColorTableConfig? cfg) => NotBuilt.Log();

    public void AddPopTextNew(uint id, uint side, string txt, Vector3 pos, FightFloatingFontConfig? cfg) => NotBuilt.Log();

    public void AddTotalDamagePopText(Transform? _parent, uint id, string txt, Vector3 pos, FightFloatingFontConfig? cfg) => NotBuilt.Log();

    public void RemoveTotalDamagePopText() => NotBuilt.Log();

    public void DisposeAllText() => NotBuilt.Log();

    public void OnPause(bool pause) => NotBuilt.Log();

    public void PreloadPopText() => NotBuilt.Log();

    public void SetBattleType(int tp) => NotBuilt.Log();
}
