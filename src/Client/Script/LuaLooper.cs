/// <summary>Runs the scripts' update callbacks and resumes their waiting coroutines, each frame.</summary>
public sealed class LuaLooper : Component
{
    public LuaHost? lua;

    protected override void OnFixedUpdate() => lua?.Beat(LuaBeat.Fixed, Time.Now, Time.FixedStep);

    protected override void OnUpdate() => lua?.Beat(LuaBeat.Update, Time.Now, Time.Delta);

    protected override void OnLateUpdate()
    {
        lua?.Beat(LuaBeat.Late, Time.Now, Time.Delta);
        lua?.Drain();
    }

    protected override void OnDestroyed() => lua = null;
}
