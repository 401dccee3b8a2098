/// <summary>Marks an object over the city map through which the camera can still be dragged.</summary>
[LuaVisible, Authored]
public class BuildMapCollider : Component
{
    public bool dragMap = true;
}
