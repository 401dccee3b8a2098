/// <summary>The debug root panel, which the application root loads for everybody. Only developers see its button.</summary>
public class DebugShow : Component
{
    public static DebugShow? instance;

    [Authored]
    public LuaBehaviour? rootLua;

    [Authored]
    public DebugShowBtn btn;

    bool isinit;

    /// <summary>Starts the panel's script, once.</summary>
    [Callable]
    public void OnClick()
    {
        if (isinit)
            return;
        isinit = true;
        rootLua?.OnAwake();
    }

    [Callable]
    public void init() { }

    protected override void OnStart() => btn?.onClick = OnClick;
}
