/*
 * Copies a template's tree outside the world and then brings the copy in, so that its components
 * are made while the tree is still inactive. CopyTree walks the tree and records each original
 * with its counterpart in one shared map, which Copy fills in at the end. The copy then enters as
 * a root or under a parent.
 */
namespace Engine;

public sealed partial class GameObject
{
    public static GameObject Instantiate(GameObject template, Transform? parent = null, bool keepWorld = false)
    {
        var copy = template.Copy();
        // Only the root gets the suffix; instantiating a copy of "Orc" gives "Orc(Clone)(Clone)".
        copy.Name += "(Clone)";
        if (parent == null)
            EnterWorld(copy);
        else
            copy.Transform.SetParent(parent, keepWorld);
        return copy;
    }

    public static GameObject Instantiate(GameObject template, Vector3 position, Quaternion rotation, Transform? parent = null)
    {
        var copy = template.Copy();
        copy.Name += "(Clone)";
        if (parent != null)
            copy.Transform.Hang(parent);
        // Set before EnterWorld or Refresh, so that callbacks of components that become active
        // find the copy in its final place.
        copy.Transform.Position = position;
        copy.Transform.Rotation = rotation;
        if (parent == null)
            EnterWorld(copy);
        else
        {
            copy.Refresh();
            parent.TellChildrenChanged();
        }
        return copy;
    }

    /// <summary>Creates a part of a template: an object outside every scene, whose components run nothing.</summary>
    internal static GameObject NewTemplate(string name, bool element = false, Transform? parent = null)
    {
        var made = new GameObject(name, element ? new RectTransform() : new Transform(), inWorld: false);
        if (parent is not null)
            made.Transform.Hang(parent);
        return made;
    }

    /// <summary>Returns a copy of the tree under the same name, outside the world.</summary>
    internal GameObject Copy()
    {
        var map = new CopyMap();
        var copy = CopyTree(map, null);
        // Waits until the map holds the pairs of the whole tree, descendants included.
        map.Fill();
        return copy;
    }

    GameObject CopyTree(CopyMap map, Transform? parent)
    {
        var copy = NewTemplate(Name, Transform is RectTransform, parent);
        // Needs no Refresh here: outside the world the copy stays inactive whatever its own switch
        // says.
        copy.ActiveSelf = ActiveSelf;
        copy.Layer = Layer;
        copy.Source = Source;
        copy.Transform.CopyPlace(Transform);
        map.Add(this, copy);
        map.Add(Transform, copy.Transform);
        foreach (var c in Components)
        {
            if (c.IsDestroyRequested)
                continue;
            // A component without a registered factory is left out, and the rest of the tree is
            // still copied.
            if (ComponentRegistry.Find(c.GetType())?.Create?.Invoke() is not Component made)
            {
                Log.Warning($"'{Name}': {c.GetType().Name} cannot be copied, it is not registered");
                continue;
            }
            copy.Add(made);
            map.Add(c, made);
        }
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.CopyTree(map, copy.Transform);
        return copy;
    }
}
