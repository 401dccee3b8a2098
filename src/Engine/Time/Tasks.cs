/*
 * Starts tasks, steps them each frame and stops them by host. Start runs the first step at once;
 * later ones come from Run. Finished and stopped tasks stay listed until Run() or Reset removes
 * them, so the passes rely on the handle's own check of Running.
 */
namespace Engine;

/// <summary>All running tasks in the order in which they were started.</summary>
internal static class Tasks
{
    static readonly List<TaskHandle> running = [];

    public static TaskHandle Start(Component host, IEnumerator steps, TaskLife life)
    {
        var task = new TaskHandle(host, life);
        if (host.IsDestroyed)
            return task;
        if (life == TaskLife.WhileActive && !host.GameObject.ActiveInHierarchy)
        {
            Log.Warning($"'{host.Name}' is inactive: its task does not start");
            return task;
        }
        // Listed before its first step, so that tasks started by that step come after it.
        running.Add(task);
        task.Start(steps);
        return task;
    }

    public static void Run()
    {
        // Steps may append tasks; these have already had their first step and wait for the next
        // pass.
        int count = running.Count;
        for (int i = 0; i < count; i++)
            running[i].FrameStep();
        running.RemoveAll(static t => !t.Running);
    }

    /// <summary>Resumes the tasks that wait for this point of the frame.</summary>
    public static void Run(object point)
    {
        int count = running.Count;
        for (int i = 0; i < count; i++)
            running[i].Resume(point);
    }

    public static bool AnyWaitsFor(object point) => running.Exists(task => task.WaitsFor(point));

    public static void End(Component host, bool onlyHidden = false)
    {
        if (host.TaskCount == 0)
            return;
        // The count is read anew each time, as a finally block run by Stop may start another task.
        for (int i = 0; i < running.Count; i++)
            if (ReferenceEquals(running[i].Host, host) && (!onlyHidden || running[i].EndsWhenHidden))
                running[i].Stop();
    }

    public static void Reset()
    {
        for (int i = 0; i < running.Count; i++)
            running[i].Stop();
        running.Clear();
    }
}
