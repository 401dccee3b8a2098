/*
 * Accepts requests to add and remove effects through one shared instance, but only hands them to
 * NotBuilt and keeps no record of them.
 */
namespace uiext;

public class UIEffectLayer
{
    public static readonly UIEffectLayer instance = new();

    public uint Add(string prefab, GameObject target, Vector3 offset, float scale, Vector3 rot, Action<GameObject>? onload = null)
    {
        // The arguments are not used: onload is not called, so a caller must not wait for it, and
        // the id is 0.
        NotBuilt.Log();
        return 0;
    }

    /// <summary>Drawn below <paramref name="upLayer"/>.</summary>
    public uint Add(
        string prefab,
        GameObject target,
        GameObject upLayer,
        Vector3 offset,
        float scale,
        Vector3 rot,
        Action<GameObject>? onload = null
    )
    {
        NotBuilt.Log();
        return 0;
    }

    public uint Add(string prefab, GameObject target, Vector3 offset, Vector3 scale, Quaternion rot, LuaFunctionRef? onload) =>
        NotBuilt.Answer<uint>();

    public void Remove(uint id) => NotBuilt.Log();
}
