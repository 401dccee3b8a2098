/// <summary>Slides a background up or down by a fixed distance, once for each time that a flag is set.</summary>
[LuaVisible("TransLateBackground"), Authored]
public class TransLateBackground : Component
{
    const float Distance = 460;

    /// <summary>Seconds of a slide.</summary>
    public float mTime = 1;

    /// <summary>Set to slide up; wins when <see cref="isMoveDown"/> is set too.</summary>
    public bool isMoveUp;
    public bool isMoveDown;

    protected override void OnUpdate()
    {
        if (!isMoveUp && !isMoveDown)
            return;
        Tween.MoveLocalY(Transform, Transform.LocalPosition.Y + (isMoveUp ? Distance : -Distance), mTime);
        isMoveUp = isMoveDown = false;
    }
}
