/// <summary>Scales an animated background down to the height of the interface, or else up to its width.</summary>
[Authored]
public class AdjustSpineAniBack : Component
{
    /// <summary>The scale at which the background has its design size; taken from the object at the start.</summary>
    public Vector3 scale = new(100, 100, 1);

    /// <summary>The design size.</summary>
    public Vector2 defaultbg = new(1386, 640);

    /// <summary>A setting without effect, kept because templates fill it.</summary>
    public bool sameper;

    [Callable]
    public void ResetBGSize()
    {
        float width = UGUIUtil.getScreenWidth();
        float height = UGUIUtil.getScreenHeight();
        if (defaultbg.X <= 0 || defaultbg.Y <= 0)
            return;
        if (defaultbg.Y > height)
            Transform.LocalScale = scale * (height / defaultbg.Y);
        else if (defaultbg.X < width)
            Transform.LocalScale = scale * (width / defaultbg.X);
    }

    protected override void OnStart()
    {
        scale = Transform.LocalScale;
        ResetBGSize();
    }

    protected override void OnUpdate() => ResetBGSize();
}
