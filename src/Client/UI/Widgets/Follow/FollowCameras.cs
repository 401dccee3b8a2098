/// <summary>The two cameras of an element that follows an object of a scene: one draws the element, the other the object.</summary>
sealed class FollowCameras
{
    public Camera? curCamera { get; private set; }
    public Camera? targetCamera { get; private set; }

    /// <summary>Returns the last camera in drawing order that draws the object's layer or has that name.</summary>
    public static Camera? Drawing(GameObject shown, string? name = null)
    {
        for (int i = Camera.All.Count - 1; i >= 0; i--)
        {
            var camera = Camera.All[i];
            if ((camera.CullingMask & (1 << shown.Layer)) != 0 || camera.Name == name)
                return camera;
        }
        return null;
    }

    /// <summary>
    /// Looks up both cameras. Where none fits, the one found before stays: a scene behind a dialog draws no layers for a while.
    /// </summary>
    public void Find(GameObject element, GameObject target, string? targetCameraName = null)
    {
        curCamera = Drawing(element) ?? curCamera;
        targetCamera = Drawing(target, targetCameraName) ?? targetCamera;
    }

    /// <summary>
    /// Returns the local position at which the element covers a point of the scene; null while a camera or the element's parent is missing.
    /// </summary>
    public Vector3? Project(Vector3 world, Transform element) =>
        curCamera != null && targetCamera != null && element.Parent != null
            ? UGUIUtil.Project(world, targetCamera, curCamera, element.Parent)
            : null;
}
