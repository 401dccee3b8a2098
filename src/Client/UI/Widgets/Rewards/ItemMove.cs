/// <summary>One flying icon of <see cref="MessageBox3"/>.</summary>
[Authored]
public sealed class ItemMove : Component
{
    /// <summary>Flights end this far towards the camera.</summary>
    const float END_DEPTH = -1500;
    const int SEGMENTS = 3;
    const int RESOLUTION = 5;

    /// <summary>The quality frame.</summary>
    public Image? bg;
    public Image? icon;
    public Text? num;
    public int LineSpace = 35;
    public Transform? endRoot;

    /// <summary>Whether the icon is free for the next flight.</summary>
    public bool IsEnd = true;

    /// <summary>Waits for its turn, then flies in a curve while it shrinks a little.</summary>
    public IEnumerator Show(
        string quality,
        string iconName,
        GameObject target,
        int order,
        Vector3 vector,
        int num,
        int posX,
        int posY,
        float t
    )
    {
        Begin(quality, iconName, num, new(posX, posY, 0));
        var end = EndPoint(target, vector);
        yield return Wait.Seconds(t * MessageBox3.GetCacheNumByActive());
        var place = Transform.LocalPosition;
        Tween.Scale(target.Transform, 1, 0.2f);
        FlyTo(new(place.X + 200, place.Y + 20, 0), end, 1);
        Tween.Scale(Transform, 0.7f, order * 0.35f);
    }

    /// <summary>Waits, then shrinks away on a straight line.</summary>
    public IEnumerator ShowGrid(
        string quality,
        string iconName,
        GameObject target,
        int order,
        Vector3 vector,
        int num,
        float t,
        int x,
        int y,
        Transform? _endRoot
    )
    {
        endRoot = _endRoot;
        Begin(quality, iconName, num, new(x, y, 0));
        yield return Wait.Seconds(t);
        Tween.Scale(Transform, 0, 1);
        FlyTo(Transform.LocalPosition, EndPoint(target, vector), 0.8f);
    }

    /// <summary>Moves this icon along the curve that starts at the target's local position.</summary>
    public TweenHandle MoveTween(
        GameObject target,
        Vector3 ctrl,
        Vector3 end,
        int segmentNum,
        float time,
        int type,
        int mode,
        int resulotion,
        int easeType
    )
    {
        var points = BezierUtils.GetBeizerList(target.Transform.LocalPosition, ctrl, end, segmentNum);
        return BezierUtils.Fly(Transform, points, time, type, mode, resulotion, easeType, local: true);
    }

    public void showend()
    {
        IsEnd = true;
        GameObject.SetActive(false);
    }

    /// <summary>Starts a flight that goes on while the icon is hidden: else the icon would never be free again.</summary>
    internal void Run(IEnumerator flight) => StartTask(flight, TaskLife.UntilDestroyed);

    void Begin(string quality, string iconName, int amount, Vector3 start)
    {
        Tween.KillAll(Transform); // the shrinking of the last flight may last longer than that flight
        IsEnd = false;
        GameObject.SetActive(true);
        Transform.LocalScale = Vector3.One;
        Transform.LocalPosition = start;
        num?.text = amount.ToString();
        LuaUtil.SetImage(bg, "tongyong", quality);
        LuaUtil.SetImage(icon, "icon", iconName);
    }

    static Vector3 EndPoint(GameObject target, Vector3 world) =>
        (target.Transform.Parent?.InverseTransformPoint(world) ?? world) with
        {
            Z = END_DEPTH,
        };

    void FlyTo(Vector3 ctrl, Vector3 end, float seconds) =>
        MoveTween(GameObject, ctrl, end, SEGMENTS, seconds, type: 0, (int)PathMode.None, RESOLUTION, Ease.Linear)
            .Unscaled()
            .OnComplete(showend);
}
