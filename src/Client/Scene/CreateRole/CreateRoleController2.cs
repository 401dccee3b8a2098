/// <summary>A second place for the models of the create-role scene, on another of its cameras.</summary>
[LuaVisible("CreateRoleController2"), Authored]
public partial class CreateRoleController2 : Component
{
    public Transform? Roleroot;
}
