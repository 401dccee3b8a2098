using System.Collections;
using System.Numerics;
using Engine;
using Scripting;

namespace Walks;

/// <summary>
/// Finds what a walk names: "Login/Start" below an object, "Login:start" by its binding, "Login:start@-80,0" beside it, "@x,y" on the
/// screen, "@court:16" through a script.
/// </summary>
static class Places
{
    public static bool Exists(string path) => path.Contains('@') ? OnScreen(path) != null : Object(path) != null;

    /// <summary>Waits until there is such a place, and passes its screen position to the callback.</summary>
    public static IEnumerator Await(string path, Action<Vector2> found)
    {
        Vector2? place = null;
        yield return Patience.Until(() => (place = OnScreen(path)) == null ? "there is no " + path : null, Patience.Usual);
        found(place!.Value);
    }

    /// <summary>Returns the object that a path names; null unless the object exists and is active.</summary>
    public static GameObject? Object(string path)
    {
        int colon = path.IndexOf(':');
        string[] names = (colon < 0 ? path : path[..colon]).Split('/');
        // a dialog's object is named by the last part of the dialog's path, so names before that of a panel may be skipped
        for (int first = 0; first < names.Length; first++)
            foreach (var root in Named(names[first]).Where(o => first == 0 || o.GetComponent<LuaBehaviour>() != null))
            {
                var place = root.Transform;
                for (int i = first + 1; i < names.Length && place is not null; i++)
                    place = Below(place, names[i]);
                if (place is not null && place.GameObject.ActiveInHierarchy)
                    return colon < 0 ? place.GameObject : Bound(place.GameObject, path[(colon + 1)..]);
            }
        return null;
    }

    static IEnumerable<GameObject> Named(string name) =>
        Scenes
            .Roots.SelectMany(r => r.GetComponentsInChildren<Transform>())
            .Where(t => t.Name == name || t.Name == name + "(Clone)")
            .Select(t => t.GameObject);

    static Transform? Below(Transform place, string name) =>
        place.GameObject.GetComponentsInChildren<Transform>().Skip(1).FirstOrDefault(t => t.Name == name || t.Name == name + "(Clone)");

    static GameObject? Bound(GameObject panel, string name)
    {
        var table = panel.GetComponentInChildren<LuaBehaviour>()?.GetSelf();
        var bound = table?.Get(name) switch
        {
            GameObject o => o,
            Component c => c.GameObject,
            _ => null,
        };
        return bound != null && bound.ActiveInHierarchy ? bound : null;
    }

    /// <summary>Returns the screen position of a place in logical pixels from the bottom left; null while there is no such place.</summary>
    public static Vector2? OnScreen(string path)
    {
        int at = path.LastIndexOf('@');
        if (at > 0)
            return OnScreen(path[..at]) + Command.Pair(path[(at + 1)..]);
        if (at == 0)
        {
            if (Command.Pair(path[1..]) is { } point)
                return new(point.X, Screen.Height - point.Y);
            return LuaManager.Instance?.CallFunction("Place.screen", path[1..]) is [Vector2 v, ..] ? v : null;
        }
        if (Object(path) is not { } o)
            return null;
        if (o.Rect is not { } rect)
            return Camera.Main is { } main ? Flat(main.WorldToScreen(o.Transform.Position)) : null;
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.GetWorldCorners(corners);
        var center = (corners[0] + corners[2]) / 2;
        var camera = o.GetComponentInParent<Canvas>()?.Camera;
        return camera != null ? Flat(camera.WorldToScreen(center)) : Flat(center);
    }

    static Vector2 Flat(Vector3 v) => new(v.X, v.Y);
}
