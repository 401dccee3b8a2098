/*
 * Attached commands stay and run in order of attachment whenever their point comes, while
 * callbacks are taken out before they run.
 */
namespace Engine;

// The commands and callbacks that run when a camera has drawn.
public sealed partial class Camera
{
    List<(CameraPoint Point, CameraCommands Commands)>? attached;
    Action? afterRender;

    public void Attach(CameraPoint point, CameraCommands commands) => (attached ??= []).Add((point, commands));

    public void Detach(CameraPoint point, CameraCommands commands) => attached?.Remove((point, commands));

    /// <summary>Runs the callback once, after this camera has next drawn.</summary>
    public void AfterRender(Action call) => afterRender += call;

    internal bool IsAwaited => afterRender != null;

    internal void RunCommands(GraphicsDevice device, CameraPoint point)
    {
        // With nothing attached the count is null, the comparison is false and the loop never
        // starts.
        for (int i = 0; i < attached?.Count; i++)
            if (attached[i].Point == point)
                attached[i].Commands.Run(device, this);
    }

    internal void RunAfterRender()
    {
        if (afterRender == null)
            return;
        var calls = afterRender;
        // Cleared before the calls, so a callback that registers again waits for the next drawing.
        afterRender = null;
        // Called one by one, so one that throws does not stop the rest.
        foreach (var call in calls.GetInvocationList())
        {
            try
            {
                ((Action)call)();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"after the drawing of {Described}");
            }
        }
    }
}
