/// <summary>
/// Switches the sprites of a building, those in its children "main" and "head", between the material that all buildings share, the one that
/// flashes and the grey one. There is one copy of each material: all buildings that use it show the values that were set last.
/// </summary>
[LuaVisible]
public static class BuildingMatManager
{
    static BuildingMatManager_LuaScript? luaScript;
    static Material? sharedBuildingMat;
    static Material? instanceBuildingMat;
    static Material? grayInstanceBuildingMat;

    public static void SetLuaScript(BuildingMatManager_LuaScript? table) => luaScript = table;

    /// <param name="value">How far the building is shifted.</param>
    public static void SetSelectMat(GameObject? go, Vector4 value, float colorChangeTime, float brightness)
    {
        if (luaScript?.SetSelectMat is { IsSet: true } instead)
        {
            instead.Call(go, value, colorChangeTime, brightness);
            return;
        }
        if (Wear(go, ref instanceBuildingMat) is { } material)
            SetFlash(material, value, colorChangeTime, brightness);
    }

    public static void SetGrayMat(GameObject? go, bool isGray)
    {
        if (luaScript?.SetGrayMat is { IsSet: true } instead)
            instead.Invoke(go, isGray);
        else
            Wear(go, ref grayInstanceBuildingMat)?.SetInt("_IsGray", isGray ? 1 : 0);
    }

    public static void ResetMat(GameObject? go)
    {
        if (luaScript?.ResetMat is { IsSet: true } instead)
            instead.Invoke(go);
        else if (sharedBuildingMat != null)
            WearShared(go, sharedBuildingMat);
    }

    /// <summary>Offers a building's material as the one that all share. The first offer counts.</summary>
    public static void SetSharedMat(GameObject? go)
    {
        if (luaScript?.SetSharedMat is { IsSet: true } instead)
            instead.Invoke(go);
        else if (go != null)
            OfferShared(go.Transform.Find("main")?.GameObject.GetComponent<Renderer>()?.SharedMaterial);
    }

    /// <summary>Only calls the scripts' override: the materials are kept for the next city.</summary>
    public static void Clear() => luaScript?.Clear?.Invoke();

    internal static void SetFlash(Material material, Vector4 shift, float colorChangeTime, float brightness)
    {
        material.SetVector("_TranslateVector", shift);
        material.SetFloat("_ColorChange", colorChangeTime);
        material.SetFloat("_MinBrightness", brightness);
    }

    internal static void Reset()
    {
        luaScript = null;
        Hold(null);
    }

    /// <summary>
    /// Gives a building the flashing or the grey copy and returns that copy; null when the building lacks the sprites for it.
    /// </summary>
    static Material? Wear(GameObject? go, ref Material? copy)
    {
        var sprites = SpritesOf(go);
        if (sprites.Length == 0)
            return null;
        var worn = sprites[0].SharedMaterial;
        OfferShared(worn);
        // clone the plain material: a clone of the grey copy would stay grey, and a clone of the flashing copy would keep flashing
        if (copy == null)
            copy = (IsCopy(worn) ? sharedBuildingMat ?? worn : worn)?.Clone();
        if (copy != null)
            foreach (var sprite in sprites)
                sprite.SharedMaterial = copy;
        return copy;
    }

    /// <summary>
    /// Gives a building the shared material. Once that material's bundle is unloaded, only the grey and the flashing copy are replaced, so
    /// that the buildings of the next city keep their own materials.
    /// </summary>
    static void WearShared(GameObject? go, Material shared)
    {
        foreach (var sprite in SpritesOf(go))
            if (!shared.IsUnloaded || IsCopy(sprite.SharedMaterial))
                sprite.SharedMaterial = shared;
    }

    /// <summary>
    /// Adopts a material as the shared one, if there is none yet or the present one's bundle is unloaded. Old copies are dropped then.
    /// </summary>
    static void OfferShared(Material? material)
    {
        bool isHeld = sharedBuildingMat != null && !sharedBuildingMat.IsUnloaded;
        if (isHeld || material == null || material == sharedBuildingMat || IsCopy(material))
            return;
        Hold(material);
    }

    static void Hold(Material? shared)
    {
        sharedBuildingMat = shared;
        instanceBuildingMat = null;
        grayInstanceBuildingMat = null;
    }

    static bool IsCopy(Material? material) => material != null && material.Name.Contains("Instance");

    /// <summary>
    /// Returns the sprites of "main", then those of "head"; none unless the building has both parts and a sprite in "main".
    /// </summary>
    static SpriteRenderer[] SpritesOf(GameObject? go)
    {
        if (go == null || go.Transform.Find("main") is not { } main || go.Transform.Find("head") is not { } head)
            return [];
        var sprites = main.GameObject.GetComponentsInChildren<SpriteRenderer>(true);
        return sprites.Length == 0 ? [] : [.. sprites, .. head.GameObject.GetComponentsInChildren<SpriteRenderer>(true)];
    }
}
