using kq.res;

namespace kq;

/// <summary>Makes the interface objects that hang over units, and keeps them there.</summary>
static class HeadWidgets
{
    /// <summary>
    /// Returns a copy of the named template, below "BloodRoot" unless a parent is given; null when there is no such template.
    /// </summary>
    public static Transform? Create(string name, Transform? parent = null)
    {
        string bundle = $"prefab/blood/{name.ToLowerInvariant()}.vaskel";
        var loader = AssetLoader2.Instance;
        if (loader == null || !loader.CheckInUI(bundle) || loader.LoadUI(bundle, name, typeof(GameObject)) is not { } copy)
        {
            LoggerHelper.Warning("no head widget:" + bundle);
            return null;
        }
        copy.Transform.SetParent(parent ?? GameObject.Find("BloodRoot")?.Transform, false);
        copy.Transform.LocalScale = Vector3.One;
        return copy.Transform;
    }

    public static Transform? CreateHidden(string name)
    {
        var widget = Create(name);
        Show(widget, false);
        return widget;
    }

    public static void Show(Transform? widget, bool shown)
    {
        if (widget != null)
            widget.GameObject.SetActive(shown);
    }

    /// <summary>
    /// Puts a shown widget where the main camera sees the world point, plus an offset in interface units. Returns whether it was placed.
    /// </summary>
    public static bool Place(Transform? widget, Vector3 point, Camera? uiCamera, int offsetX = 0, int offsetY = 0)
    {
        if (widget == null || !widget.GameObject.ActiveSelf || uiCamera == null || Camera.Main is not { } sceneCamera)
            return false;
        UGUIUtil.OverlayPosition2(widget, point, sceneCamera, uiCamera, offsetX, offsetY);
        return true;
    }

    public static void Destroy(Transform? widget)
    {
        if (widget != null)
            EngineObject.Destroy(widget.GameObject);
    }
}
