using System.Text;

public static class MyExtensionMethods
{
    public static void Identity(this Transform trans)
    {
        trans.LocalScale = Vector3.One;
        trans.LocalPosition = Vector3.Zero;
        trans.LocalRotation = Quaternion.Identity;
    }

    /// <summary>Makes the transform a child that sits right on the parent: position zero, no rotation, scale one.</summary>
    public static void AttachTo(this Transform child, Transform? parent)
    {
        child.SetParent(parent, false);
        child.ResetLocal();
    }

    public static T GetOrAdd<T>(this GameObject go)
        where T : Component, new() => go.GetComponent<T>() ?? go.AddComponent<T>();

    /// <summary>Gives the canvas a sorting order of its own, which overrides that of its parent canvases.</summary>
    public static void SortAt(this Canvas canvas, int order)
    {
        canvas.OverrideSorting = true;
        canvas.SortingOrder = order;
    }

    public static void Clear(this StringBuilder sb) => sb.Length = 0;

    /// <summary>Ends the line with CR LF on every system.</summary>
    public static void AppendLineEx(this StringBuilder sb, string str) => sb.Append(str).Append("\r\n");
}
