namespace Engine;

/// <summary>Reads object trees from their XML text. A fault costs one log line with name and line, and the part that it stands in.</summary>
public static class Templates
{
    /// <summary>A template outside every scene, for <see cref="GameObject.Instantiate(GameObject, Transform?, bool)"/>.</summary>
    /// <param name="assets">Answers references such as "@atlasnew/tongyong:btn_red" with an asset of the wanted type.</param>
    public static GameObject? Read(string name, ReadOnlyMemory<byte> xml, Func<string, Type, EngineObject?>? assets = null) => throw new NotImplementedException();
}
