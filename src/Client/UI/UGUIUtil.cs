/// <summary>The roots that panels hang on, and conversions from world and screen positions into interface units.</summary>
[LuaVisible("UGUIUtil")]
public static class UGUIUtil
{
    const string UIROOT = "/Root/UIRoot";

    /// <summary>The interface root; found when the common root is made.</summary>
    public static RectTransform? uiroot;
    static Transform? commonRoot;
    static Transform? uipoproot;
    static Transform? topRoot;

    /// <summary>Returns the common root, the parent of all panels, and makes it when needed.</summary>
    public static Transform? AddCommonRoot()
    {
        if (commonRoot != null)
            return commonRoot;
        uiroot = Find(UIROOT, "failed to found UIRoot") as RectTransform;
        if (uiroot == null)
            return null;
        var root = GameObject.NewElement("commonRoot", uiroot);
        root.Layer = Layers.UI;
        root.Rect!.Stretch();
        return commonRoot = root.Transform;
    }

    public static Transform? AddUiPopRoot()
    {
        if (uipoproot == null)
            uipoproot = Find("/uipoproot", "failed to found uipoproot");
        return uipoproot;
    }

    /// <summary>
    /// Returns the root for other scenes. One field holds this root and the common root: whichever is made first serves as both.
    /// </summary>
    public static Transform? AddSceenRoot()
    {
        if (commonRoot != null)
            return commonRoot;
        if (Find("/Root/OtherSceen", "failed to OtherSceen") == null)
            return null;
        return commonRoot = new GameObject("OtherSceen") { Layer = Layers.Slg }.Transform;
    }

    /// <summary>Returns the top root, which lies far outside the view, for objects that must exist and not show.</summary>
    public static Transform AddTopRoot()
    {
        if (topRoot != null)
            return topRoot;
        topRoot = new GameObject("TopRoot").Transform;
        topRoot.SetParent(GameObject.Find("Root")?.Transform, true);
        topRoot.LocalPosition = new Vector3(-8000, 8000, 2000);
        return topRoot;
    }

    // the AddTo methods keep the object's local position
    public static void AddToCommonRoot(GameObject obj) => obj.Transform.SetParent(AddCommonRoot(), false);

    public static void AddTouiPopRoot(GameObject obj) => obj.Transform.SetParent(AddUiPopRoot(), false);

    public static void AddToOtherSceeen(GameObject obj) => obj.Transform.SetParent(AddSceenRoot(), false);

    public static void AddToTopRoot(GameObject obj) => obj.Transform.SetParent(AddTopRoot(), false);

    /// <summary>Destroys the common root and the top root with all panels.</summary>
    public static void ClearCommonRoot()
    {
        EngineObject.Destroy(commonRoot?.GameObject);
        EngineObject.Destroy(topRoot?.GameObject);
        commonRoot = topRoot = uiroot = null;
    }

    public static void SetToLastSibling(GameObject obj) => obj.Transform.SetAsLastSibling();

    /// <summary>Places an interface element over a point of the world.</summary>
    public static void OverlayPosition2(Transform trans, Vector3 worldPos, Camera worldCam, Camera myCam, int offsetX, int offsetY)
    {
        var point = Project(worldPos, worldCam, myCam, trans.Parent);
        trans.LocalPosition = new Vector3(point.X + offsetX, point.Y + offsetY, 0);
    }

    public static Vector3 WorldPosToUGUIPos(Transform trans, Canvas canvas) => ToCanvas(trans, canvas, Camera.Main);

    public static Vector3 WorldPosToUGUIPosFromUICamera(Transform trans, Canvas canvas) => ToCanvas(trans, canvas, canvas.Camera);

    public static Vector2 MousePosToUGUI(RectTransform trans, Canvas canvas)
    {
        trans.ScreenPointToLocal(Input.MousePosition, canvas.Camera, out var local);
        return local;
    }

    public static int getScreenWidth() => ScreenUnits(Screen.Width);

    public static int getScreenHeight() => ScreenUnits(Screen.Height);

    /// <summary>
    /// Converts a world point that the camera <paramref name="from"/> sees into the point that the camera <paramref name="to"/> shows at
    /// the same screen position, in the parent's space.
    /// </summary>
    internal static Vector3 Project(Vector3 world, Camera from, Camera to, Transform? parent)
    {
        var point = to.ViewportToWorld(from.WorldToViewport(world));
        return parent != null ? parent.InverseTransformPoint(point) : point;
    }

    static int ScreenUnits(int pixels) =>
        GameObject.Find(UIROOT)?.Rect is { } root ? (int)MathF.Ceiling(root.Size.Y * pixels / Screen.Height) : 0;

    static Vector3 ToCanvas(Transform trans, Canvas canvas, Camera? camera)
    {
        if (camera == null)
            return default;
        var screen = camera.WorldToScreen(trans.Position);
        ((RectTransform)canvas.Transform).ScreenPointToLocal(new Vector2(screen.X, screen.Y), canvas.Camera, out var local);
        return new Vector3(local, 0);
    }

    static Transform? Find(string path, string missing)
    {
        var found = GameObject.Find(path)?.Transform;
        if (found == null)
            LoggerHelper.Error(missing);
        return found;
    }
}
