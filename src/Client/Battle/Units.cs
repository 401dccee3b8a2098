/*
 * Position lookups of heroes and formations, each of which logs through NotBuilt and returns a
 * zero vector or null.
 */
namespace kq;

public class Role
{
    public Vector3 Position
    {
        get
        {
            NotBuilt.Log();
            return default;
        }
    }

    public Transform? showPos(string name)
    {
        NotBuilt.Log();
        return null;
    }
}

public class SoldierUnit
{
    public Vector3 GetRandomSoliderPos()
    {
        NotBuilt.Log();
        return default;
    }
}
