using System.Collections;
using Engine;

namespace Walks;

/// <summary>Runs a task beside the game, through all its scenes and restarts.</summary>
sealed class TaskHost : Component
{
    public static void Run(string name, IEnumerator steps)
    {
        var host = new GameObject(name);
        GameObject.DontDestroyOnLoad(host);
        host.AddComponent<TaskHost>().StartTask(steps, TaskLife.UntilDestroyed);
    }
}
