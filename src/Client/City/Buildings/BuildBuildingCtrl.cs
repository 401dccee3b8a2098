/// <summary>On the model of a city building: turns it towards a target and plays its attack.</summary>
public class BuildBuildingCtrl : Component
{
    public void SetParent(BuildBuilding? record) => NotBuilt.Log();

    public Vector3 getAttackPoint() => NotBuilt.Answer<Vector3>();
}
