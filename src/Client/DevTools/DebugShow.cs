/// <summary>The debug root panel.</summary>
public partial class DebugShow : Component
{
    public static DebugShow? instance;

    [Authored]
    public DebugShowBtn btn;

    public void OnClick() => NotBuilt.Log();
}

/// <summary>The round button that opens it.</summary>
public partial class DebugShowBtn : Component;
