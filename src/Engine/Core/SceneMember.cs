namespace Engine;

/// <summary>
/// A scene object, its transform or one of its components. Finds components by a class that is known only at run time, as scripts
/// ask for them. Base classes and interfaces match, and the transform counts as the first component.
/// </summary>
public abstract class SceneMember : EngineObject
{
    private protected SceneMember() { }

    /// <summary>
    /// Returns the component with this simple or full class name, or null. This overload comes first, so that a script's string picks it.
    /// </summary>
    public SceneMember? GetComponent(string typeName) => Array.Find(Owner.GetComponents<SceneMember>(), c => c.IsOfClass(typeName));

    public SceneMember? GetComponent(Type type) => Array.Find(Owner.GetComponents<SceneMember>(), type.IsInstanceOfType);

    public SceneMember[] GetComponents(Type type) => Array.FindAll(Owner.GetComponents<SceneMember>(), type.IsInstanceOfType);

    /// <summary>Searches the object itself, then its descendants depth first.</summary>
    public SceneMember? GetComponentInChildren(Type type, bool includeInactive = false) =>
        Array.Find(Owner.GetComponentsInChildren<SceneMember>(includeInactive), type.IsInstanceOfType);

    public SceneMember[] GetComponentsInChildren(Type type, bool includeInactive = false) =>
        Array.FindAll(Owner.GetComponentsInChildren<SceneMember>(includeInactive), type.IsInstanceOfType);

    /// <summary>Searches the object itself, then its ancestors.</summary>
    public SceneMember? GetComponentInParent(Type type) => ComponentsUpwards(type).FirstOrDefault();

    public SceneMember[] GetComponentsInParent(Type type) => [.. ComponentsUpwards(type)];

    /// <summary>The scene object that this is, or belongs to.</summary>
    private protected abstract GameObject Owner { get; }

    IEnumerable<SceneMember> ComponentsUpwards(Type type)
    {
        for (var t = Owner.Transform; t is not null; t = t.Parent)
            foreach (var found in t.GetComponents(type))
                yield return found;
    }

    bool IsOfClass(string name)
    {
        for (var type = GetType(); type != null; type = type.BaseType)
            if (type.Name == name || type.FullName == name)
                return true;
        return false;
    }
}
