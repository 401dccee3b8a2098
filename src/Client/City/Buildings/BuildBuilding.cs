using kq.city;

/// <summary>One building of the city: its model, its title and its script table.</summary>
[LuaHandle]
public class BuildBuilding
{
    public int ID { get; set; }
    public BuildBuildingCtrl? Ctrl { get; set; }
    public Transform? Body => NotBuilt.Answer<Transform?>();

    public void setAttackTarget(IAimTarget? soldier) => NotBuilt.Log();

    public void InvokePlayAttack(float time, float repeatTime) => NotBuilt.Log();

    public void StopAllInvoke() => NotBuilt.Log();

    public void Dispose() => NotBuilt.Log();
}
