namespace kq;

// The widgets over the head.
public partial class RoleCtrl
{
    /// <summary>The handle of the circle under a boss; 0 without one.</summary>
    int m_nCircleEffectID;

    /// <summary>The top point of the rig, or the model itself.</summary>
    public Transform headTransform => binds?.point_top?.Transform ?? Transform;
    public Vector3 popTextPosition => NotBuilt.Answer<Vector3>();
    public Vector3 popTextPosition2 => NotBuilt.Answer<Vector3>();

    public void ShowHbar(bool show) => NotBuilt.Log();

    public void UpdateHBar(int type) => NotBuilt.Log();

    public void SetHpMpHideOrGray(int type) => NotBuilt.Log();

    public void SetUnitMpEffect(int param) => NotBuilt.Log();

    public void OnShowBloodNameTips(bool flag) => NotBuilt.Log();

    public void ShowSuperSkillbar(float val) => NotBuilt.Log();

    public void breakSuperSkillbar() => NotBuilt.Log();

    public void showMainSkillText(bool bShow, string skillName) => NotBuilt.Log();

    public void setHeadBuffIconShow(bool b) => NotBuilt.Log();

    public void SetChatShow(bool _show) => NotBuilt.Log();

    public void ShowChatText(string _text) => NotBuilt.Log();

    public void AddUnitPopText(int popId, string str) => NotBuilt.Log();

    void CreateWidgets() => NotBuilt.Log();

    void UpdateSkillName() { }

    void FollowHead() { }

    void DestroyWidgets() => NotBuilt.Log();
}
