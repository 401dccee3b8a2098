using kq.evt;

/// <summary>
/// One piece of loot, which hops out of a unit, lands, spins or pulses, and lies there until it is collected. Then an icon flies from the
/// loot's position to the interface, and "DROP_ITEM_FLY_OVER" announces the icon's arrival.
/// </summary>
public class DropItem3D : Component
{
    public const int SPINS = 1;
    public const int PULSES = 2;

    const int PATH_POINTS = 3;

    /// <summary>
    /// What the loot does after landing: <see cref="SPINS"/> or <see cref="PULSES"/>. With any other number the loot vanishes.
    /// </summary>
    public int type;
    public string modelName = "";
    public string atlasName = "";
    public string iconName = "";
    public int num;

    /// <summary>The seconds before the loot appears; 0 picks a short random delay.</summary>
    public float delay;

    /// <summary>True shows a speech bubble while the loot waits to be collected.</summary>
    public bool hasChat;

    DropItemController? controller;
    Transform? parentTrans;
    TweenHandle? flight;
    Vector3 dir;
    Vector3 startPos;
    Vector3 endPos = new(-600, 300, 0);
    float duration;
    float curTime;
    bool hasCollect;

    // speeds and their change per second: x is along the ground; y is upwards during the hop, and degrees during the spin
    float xSpeed;
    float ySpeed;
    float xDelta;
    float yDelta;

    public enum EDropState
    {
        None,
        DropOut,
        Rotate,
        Scale,
        Wait,
        Fly,
        End,
    }

    public EDropState curState { get; private set; }
    public GameObject? model { get; private set; }
    public GameObject? icon { get; private set; }
    public DropItemPropText? propText { get; private set; }

    /// <param name="endPos">The position that the icon flies to, in the space of "BloodRoot".</param>
    public void SetEndPos(Vector3 endPos) => this.endPos = endPos;

    public void DropOut(Vector3 startPos)
    {
        this.startPos = startPos;
        if (delay == 0)
            delay = Rng.Range(0.3f, 0.6f);
        curTime = 0;
        dir = kq.Ground.Normalized(new Vector3(Rng.Range(-1f, 1f), 0, Rng.Range(-1f, 1f)));
        xSpeed = Rng.Range(3f, 6f);
        ySpeed = Rng.Range(20f, 30f);
        xDelta = -Rng.Range(5f, 15f);
        yDelta = -Rng.Range(100f, 150f);
        Transform.Position = startPos;
        Transform.Rotation = Quaternion.Identity;
        Transform.LocalScale = Vector3.Zero;
        Tween.Scale(Transform, 1, 0.5f).Delay(delay);
        model?.SetActive(true);
        curState = EDropState.DropOut;
    }

    /// <summary>Collects the loot: now, or as soon as it has come to rest.</summary>
    public void FlyOut()
    {
        hasCollect = true;
        if (curState != EDropState.Wait)
            return;
        model?.SetActive(false);
        propText?.chat?.SetActive(false);
        if (parentTrans == null)
            parentTrans = GameObject.Find("BloodRoot")?.Transform;
        if (parentTrans?.GameObject.GetComponent<Canvas>() is not { } canvas || controller?.TakeIcon() is not { } taken)
            return;
        icon = taken;
        icon.Transform.SetParent(parentTrans, false);
        icon.Transform.LocalScale = Vector3.One;
        icon.Transform.LocalPosition = startPos = UGUIUtil.WorldPosToUGUIPos(Transform, canvas);
        LuaUtil.SetImage(DropItemController.ImageOf(icon), atlasName, iconName);

        duration = Rng.Range(0.6f, 1f);
        var control = Vector3.Lerp(startPos, endPos, 0.5f) with { Y = startPos.Y * 4 / 3 };
        var points = BezierUtils.GetBeizerList(startPos, control, endPos, PATH_POINTS);
        flight = Tween.Path(icon.Transform, points, duration, smooth: true, local: true).Ease(Ease.Linear).OnComplete(OnArrived);
        curState = EDropState.Fly;
    }

    /// <summary>
    /// Puts the loot back into the pool at once. The arrival of an icon in flight is still announced, at the time it would have come.
    /// </summary>
    public void ProcessEnd()
    {
        if (controller is not { } owner)
            return;
        if (flight is { IsPlaying: true })
            Tween.Call(duration - flight.Elapsed, Announcement()).Owner(owner.controllerGo);
        curState = EDropState.End;
        owner.Recover(this, icon, propText);
        controller = null;
        flight = null;
        model = icon = null;
        propText = null;
    }

    /// <summary>Prepares a new or pooled item for its next drop.</summary>
    internal void Begin(DropItemController owner)
    {
        controller = owner;
        model = Transform.Find("model")?.GameObject;
        Transform.SetParent(null, false);
        curTime = 0;
        curState = EDropState.None;
        hasCollect = false;
    }

    protected override void OnUpdate()
    {
        if (curState == EDropState.DropOut)
            Hop(Time.Delta);
        else if (curState == EDropState.Rotate)
            Spin(Time.Delta);
    }

    void Hop(float seconds)
    {
        curTime += seconds;
        if (curTime < delay)
            return;
        var position = Transform.Position + (dir * xSpeed + Vector3.UnitY * ySpeed) * seconds;
        if (position.Y < 0)
        {
            Transform.Position = position with { Y = 0 };
            ProcessRotate();
            return;
        }
        Transform.Position = position;
        xSpeed = Math.Max(0, xSpeed + xDelta * seconds);
        ySpeed += yDelta * seconds;
    }

    /// <summary>Starts the spin or the pulse when the loot has landed.</summary>
    void ProcessRotate()
    {
        switch (type)
        {
            case SPINS:
                ySpeed = Rng.Range(800, 1000);
                yDelta = -Rng.Range(500, 1000);
                curState = EDropState.Rotate;
                break;
            case PULSES:
                Tween.KillAll(Transform, complete: true); // a short hop ends before the loot has grown; the pulse would return to that size
                Tween.Scale(Transform, 1.5f, 0.25f).Loops(2, yoyo: true).OnComplete(ComeToRest);
                curState = EDropState.Scale;
                break;
            default:
                ProcessEnd();
                break;
        }
    }

    void Spin(float seconds)
    {
        ySpeed += yDelta * seconds;
        if (ySpeed < 0)
            ComeToRest();
        else
            Transform.Rotation *= Rotations.Euler(0, ySpeed * seconds, 0);
    }

    void ComeToRest()
    {
        curState = EDropState.Wait;
        if (hasCollect)
            FlyOut();
        else
            DropEnd();
    }

    void DropEnd()
    {
        if (!hasChat || controller?.TakePropText() is not { } label)
            return;
        propText = label;
        label.Transform.SetParent(null, false);
        label.Transform.Position = Transform.Position;
        label.chat?.SetActive(true);
    }

    void OnArrived()
    {
        var announce = Announcement();
        ProcessEnd();
        announce();
    }

    /// <summary>
    /// Returns the callback that announces the arrival, with this drop's values: by the time of the call, the item may serve another drop.
    /// </summary>
    Action Announcement()
    {
        int count = num;
        string name = iconName;
        return () => Messenger.Broadcast(BattleEventType.DROP_ITEM_FLY_OVER, count, name);
    }
}
