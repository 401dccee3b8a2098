/// <summary>Hides a child element while both its lower left and its upper right corner are outside the screen.</summary>
[Authored]
public class AutoVisible : Component
{
    public Camera? cam;
    public RectTransform content;

    /// <summary>Frames that are skipped between two checks.</summary>
    public int checkInternal = 2;

    int count;

    public bool isInView { get; private set; }

    protected override void OnUpdate()
    {
        if (count++ < checkInternal)
            return;
        count = 0;
        if (cam == null)
            return;
        isInView = IsOnScreen(content.OffsetMin) || IsOnScreen(content.OffsetMax);
        content.GameObject.SetActive(isInView);
    }

    bool IsOnScreen(Vector2 local)
    {
        var point = cam!.WorldToScreen(Transform.TransformPoint(new Vector3(local, 0)));
        return point.X >= 0 && point.X <= Screen.Width && point.Y >= 0 && point.Y <= Screen.Height;
    }
}
