// The titles over buildings with their count-downs, and effects on the map.
public partial class BuildMapManager
{
    /// <summary>Seconds before the free part of a count-down from which its text shows.</summary>
    public int showFreeTime = 900;
    public string showFreeTxt = "可免费";
    public string dayStr = "";
    public string hourStr = ":";
    public string minStr = ":";
    public string secStr = "";

    public Transform? CreateTitle(int id, int tp, string titleName, bool titleShow) => NotBuilt.Answer<Transform?>();

    public void DisposeTitle(int id, int type, Transform title) => NotBuilt.Log();

    public void SetTitleConfig(Transform? parent, LuaFunctionRef? callback) => NotBuilt.Log();

    public void SetTitlePro(int gid, string proIconSpriteName, int allTime, float start, int freeTime) => NotBuilt.Log();

    public void SetTitleIcon(int gid, string icon) => NotBuilt.Log();

    public void SetOtherIcon(int gid, string icon) => NotBuilt.Log();

    public void ClearTimer() => NotBuilt.Log();

    public virtual int PlayEffect(
        string effectName,
        Transform? bindTf,
        int ownId,
        Vector3 pos,
        float liveTime,
        float delayTime,
        Vector3 worldUp,
        float scale,
        int sortingOrder,
        bool alphaDispose,
        Vector3 forceAngle
    ) => NotBuilt.Answer<int>();

    public virtual void RemoveEffect(int index) => NotBuilt.Log();

    public void OpenSREffect(int index) => NotBuilt.Log();
}
