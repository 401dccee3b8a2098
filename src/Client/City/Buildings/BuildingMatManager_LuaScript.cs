/// <summary>Script functions that run in the place of the operations of <see cref="BuildingMatManager"/> of the same name.</summary>
[LuaVisible]
public class BuildingMatManager_LuaScript
{
    public LuaFunctionRef? SetSelectMat;
    public LuaFunctionRef? SetGrayMat;
    public LuaFunctionRef? ResetMat;
    public LuaFunctionRef? Clear;
    public LuaFunctionRef? SetSharedMat;
}
