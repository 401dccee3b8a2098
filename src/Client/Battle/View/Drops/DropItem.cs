/*
 * Animates one loot icon as a small state machine that OnUpdate advances. Create builds the icon
 * hidden, and DropOut must follow to show it and roll its delay and speeds. The icon then hops
 * until it passes the floor, plays a landing tween whose completion starts the rest, and finally
 * flies to a fixed point, where it destroys its own object. The delay and the rest are timed with
 * curTime, the flight with Time.Now.
 */
using kq.res;

/// <summary>
/// Loot that is an icon from the start: the icon hops, lands and flies off within the interface, by itself, and is not pooled. Nothing here
/// uses it; <see cref="DropItem3D"/> is the loot of a battle.
/// </summary>
public class DropItem : Component
{
    /// <summary>
    /// The type that turns on landing; the others pulse.
    /// </summary>
    const int SPINS = 1;
    /// <summary>
    /// A height in the parent's local space, like the positions that Hop changes.
    /// </summary>
    const float FLOOR = -250;
    const float REST_SECONDS = 0.5f;

    static readonly Vector3 endPos = new(600, 300, 0);

    int type;
    Vector3 startPos;
    float startTime;
    float duration;
    float delay;
    float curTime;
    Curve animCurve;

    // speeds in interface units a second, and how much they drop in a second
    float xSpeed;
    float ySpeed;
    float xDelta;
    float yDelta;

    public enum EDropState
    {
        None,
        DropOut,
        Rotate,
        Wait,
        Fly,
        End,
    }

    public EDropState curState { get; private set; }

    /// <summary>Creates a hidden icon below "BloodRoot". Returns null when the template is missing.</summary>
    /// <param name="type">1 to 4 are resources; any other keeps the template's picture.</param>
    public static DropItem? Create(int type)
    {
        if (DropItemController.LoadTemplate(DropItemController.ICON_BUNDLE, DropItemController.ICON_ASSET) is not { } template)
            return null;
        var icon = GameObject.Instantiate(template);
        icon.SetActive(false);
        icon.Transform.SetParent(GameObject.Find("BloodRoot")?.Transform, false);
        icon.Transform.LocalScale = Vector3.One;
        var item = icon.AddComponent<DropItem>();
        item.type = type;
        if (SpriteOf(type) is { } sprite)
            LuaUtil.SetImage(DropItemController.ImageOf(icon), "resicon", sprite);
        return item;
    }

    public void DropOut(Vector3 worldPos)
    {
        GameObject.SetActive(true);
        // Placing comes before the first hop, because Hop continues from the local position that
        // results from it.
        kq.HeadWidgets.Place(Transform, worldPos, GameObjectUtil.getUiCamera());
        startPos = Transform.LocalPosition;
        xSpeed = -Rng.Range(50, 100);
        ySpeed = Rng.Range(400, 600);
        // Negative like xSpeed, so subtracting it in Hop slows the drift to the left: -60 with a
        // delta of -10 is -50 after one second.
        xDelta = -Rng.Range(5, 15);
        yDelta = Rng.Range(1200, 1800);
        delay = Rng.Range(0.5f, 1f);
        curTime = 0;
        Transform.LocalScale = Vector3.Zero;
        // The icon grows after the same delay that holds back the first hop, so it stays invisible
        // until it moves.
        Tween.Scale(Transform, 1, 0.5f).Delay(delay);
        curState = EDropState.DropOut;
    }

    protected override void OnUpdate()
    {
        curTime += Time.Delta;
        // Rotate has no case, since the landing tween's callback ends that state.
        switch (curState)
        {
            case EDropState.DropOut when curTime >= delay:
                Hop(Time.Delta);
                break;
            case EDropState.Wait when curTime >= REST_SECONDS:
                TakeOff();
                break;
            case EDropState.Fly:
                Fly(Time.Now - startTime);
                break;
        }
    }

    static string? SpriteOf(int type) =>
        type switch
        {
            1 => "1000002",
            2 => "1000006",
            3 => "1000005",
            4 => "1000007",
            _ => null,
        };

    void Hop(float seconds)
    {
        var position = Transform.LocalPosition + new Vector3(xSpeed, ySpeed, 0) * seconds;
        // The icon is drawn no lower than the floor, but the unclamped height decides the landing:
        // at -260 it is shown at -250 and lands.
        Transform.LocalPosition = position with { Y = Math.Max(position.Y, FLOOR) };
        if (position.Y < FLOOR)
        {
            Land();
            return;
        }
        // The cap at zero lets the drift die out without turning to the right.
        xSpeed = Math.Min(0, xSpeed - xDelta * seconds);
        ySpeed -= yDelta * seconds;
    }

    void Land()
    {
        // Six turns of 0.15 seconds take 0.9 seconds; growing to 1.5 and shrinking back takes 0.5.
        var landing =
            type == SPINS
                ? Tween.RotateLocal(Transform, new Vector3(0, 180, 0), 0.15f).Loops(6)
                : Tween.Scale(Transform, 1.5f, 0.25f).Loops(2, yoyo: true);
        landing.OnComplete(ComeToRest);
        curState = EDropState.Rotate;
    }

    void ComeToRest()
    {
        // Restarted so that REST_SECONDS counts from the end of the landing tween.
        curTime = 0;
        curState = EDropState.Wait;
    }

    void TakeOff()
    {
        startTime = Time.Now;
        startPos = Transform.LocalPosition;
        duration = Rng.Range(0.3f, 0.5f);
        // Without a loader or the named curve, the flight runs at an even pace.
        animCurve = AssetLoader2.Instance?.getCurve("DropOutFly") ?? Curve.Linear();
        curState = EDropState.Fly;
    }

    void Fly(float elapsed)
    {
        if (elapsed < duration)
        {
            // The curve's value is clamped, so a curve that overshoots cannot carry the icon past
            // either end.
            Transform.LocalPosition = Vector3.Lerp(startPos, endPos, Math.Clamp(animCurve.Evaluate(elapsed / duration), 0, 1));
            return;
        }
        Transform.LocalPosition = endPos;
        curState = EDropState.End;
        Destroy(GameObject);
    }
}
