/// <summary>
/// Base of components that depend on the side of the screen's notch. Watches the orientation, and the event that announces a change.
/// </summary>
public abstract class OrientationWatcher : Component
{
    /// <summary>The orientation that was last acted on; none before the first frame.</summary>
    [Authored]
    public ScreenOrientation screenOrientationKind;

    protected abstract void OnOrientation();

    protected override void OnStart()
    {
        Messenger.AddListener(UIEventType.CHANGE_LIUHAI_ORIENTATION, OnOrientation);
        OnOrientation();
    }

    protected override void OnUpdate()
    {
        if (screenOrientationKind == Screen.Orientation)
            return;
        screenOrientationKind = Screen.Orientation;
        OnOrientation();
    }

    protected override void OnDestroyed() => Messenger.RemoveListener(UIEventType.CHANGE_LIUHAI_ORIENTATION, OnOrientation);
}
