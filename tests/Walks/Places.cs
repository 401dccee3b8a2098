using System.Numerics;
using Engine;
using Scripting;

namespace Walks;

/// <summary>Finds what a walk names: "Login/Start" below an object, "Login:start" by its binding, "Login:start@-80,0" beside it, "@x,y" on the screen, "@court:16" through a script.</summary>
static class Places
{
    public static GameObject? Object(string path)
    {
        int colon = path.IndexOf(':');
        string[] names = (colon < 0 ? path : path[..colon]).Split('/');
        // a dialog is called by its path, its object by the last part of it
        for (int first = 0; first < names.Length; first++)
            foreach (var root in Named(names[first]))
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
        return table?.Get(name) switch
        {
            GameObject o => o,
            Component c => c.GameObject,
            _ => null,
        };
    }

    /// <summary>Logical pixels from the bottom left; null while there is no such place.</summary>
    public static Vector2? OnScreen(string path)
    {
        if (path.StartsWith('@'))
        {
            if (path[1..].Split(',') is [var x, var y] && float.TryParse(x, out float px) && float.TryParse(y, out float py))
                return new(px, Screen.Height - py);
            return LuaManager.Instance?.CallFunction("Place.screen", path[1..]) is [Vector2 v, ..] ? v : null;
        }
        int at = path.IndexOf('@');
        if (at > 0)
            return OnScreen(path[..at]) is { } place && path[(at + 1)..].Split(',') is [var dx, var dy]
                ? place + new Vector2(float.Parse(dx), float.Parse(dy))
                : null;
        if (Object(path) is not { } o)
            return null;
        if (o.Rect is not { } rect)
            return Camera.Main is { } main ? Flat(main.WorldToScreen(o.Transform.Position)) : null;
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.GetWorldCorners(corners);
        var center = (corners[0] + corners[2]) / 2;
        var camera = o.GetComponentInParent<Canvas>()?.Root.Camera;
        return camera != null ? Flat(camera.WorldToScreen(center)) : Flat(center);
    }

    static Vector2 Flat(Vector3 v) => new(v.X, v.Y);
}
