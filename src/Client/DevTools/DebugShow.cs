/// <summary>The debug root panel.</summary>
public class DebugShow : Component
{
    public static DebugShow? instance;

    /// <summary>The button that opens it.</summary>
    public DebugShowBtn btn;

    protected override void OnCreated() => instance = this;
}

public class DebugShowBtn : Component;
