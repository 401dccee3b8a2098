namespace Engine;

public readonly record struct AnimatorStateInfo(int NameHash, int FullPathHash, float NormalizedTime, float Length, bool Loop)
{
    /// <summary>Whether the state has this name ("idle") or full path ("Base Layer.idle").</summary>
    public bool IsName(string name)
    {
        int hash = Animator.StringToHash(name);
        return hash == NameHash || hash == FullPathHash;
    }
}

public enum AnimatorCulling
{
    AlwaysAnimate,
    CullTransforms,
}

/// <summary>
/// Plays a controller on the objects below. Missing parameters are ignored; on an inactive object nothing happens. When the object is
/// shown again the graph begins anew. A state is entered when the blending into it begins and left when the blending out of it ends.
/// Transitions from any state, and those of the state being entered, break into a blend.
/// </summary>
public sealed partial class Animator : Component
{
    /// <summary>A step takes one transition, and the next ends its blending.</summary>
    const int SkipSteps = 4;

    AnimatorController? controller;
    float[] values = [];

    [Authored]
    public AnimatorController? Controller
    {
        get => controller;
        set
        {
            if (ReferenceEquals(controller, value))
                return;
            LeaveGraph();
            controller = value;
            StartAnew();
        }
    }

    [Authored]
    public float Speed { get; set; } = 1;

    [Authored]
    public bool UnscaledTime { get; set; }

    [Authored]
    public AnimatorCulling Culling { get; set; }

    /// <summary>Hashes a parameter name, a state name or a full path ("Base Layer.idle"). The hash is the same in every run.</summary>
    public static int StringToHash(string text)
    {
        uint hash = 2166136261;
        foreach (char c in text)
            hash = (hash ^ c) * 16777619;
        return (int)hash;
    }

    /// <summary>Switches to the state without blending, at the animator's next step.</summary>
    public void Play(string state, int layer = 0, float normalizedTime = 0) => Request(state, layer, 0, normalizedTime);

    /// <summary>Blends over seconds into the state, which begins at <paramref name="start"/> seconds.</summary>
    public void CrossFade(string state, float seconds, float start = 0) => Request(state, 0, seconds, start, inSeconds: true);

    /// <summary>Drops a <see cref="Play"/> or <see cref="CrossFade"/> of this frame, which would begin with the next update.</summary>
    [LuaHidden]
    public void CancelPlay()
    {
        foreach (var player in players)
            player.Request = null;
    }

    /// <summary>
    /// Plays on by so many seconds at once, whatever the speed: an object that is shown again can so take up the state that it was in.
    /// </summary>
    [LuaHidden]
    public void Skip(float seconds)
    {
        if (GameObject is not { ActiveInHierarchy: true })
            return;
        for (int step = 0; step < SkipSteps; step++)
            Advance(seconds / SkipSteps);
    }

    public IReadOnlyList<AnimationClip> Clips => controller?.Clips ?? (IReadOnlyList<AnimationClip>)[];

    public void SetInt(string name, int value) => SetInt(StringToHash(name), value);

    public void SetInt(int hash, int value) => Set(hash, value);

    public int GetInt(string name) => GetInt(StringToHash(name));

    public int GetInt(int hash) => (int)Get(hash);

    public void SetFloat(string name, float value) => SetFloat(StringToHash(name), value);

    public void SetFloat(int hash, float value) => Set(hash, value);

    public float GetFloat(string name) => GetFloat(StringToHash(name));

    public float GetFloat(int hash) => Get(hash);

    public void SetBool(string name, bool value) => SetBool(StringToHash(name), value);

    public void SetBool(int hash, bool value) => Set(hash, value ? 1 : 0);

    public bool GetBool(string name) => GetBool(StringToHash(name));

    public bool GetBool(int hash) => Get(hash) != 0;

    /// <summary>The trigger stays set until a transition consumes it.</summary>
    public void SetTrigger(string name) => SetTrigger(StringToHash(name));

    public void SetTrigger(int hash) => Set(hash, 1);

    public void ResetTrigger(string name) => ResetTrigger(StringToHash(name));

    public void ResetTrigger(int hash) => Set(hash, 0);

    /// <summary>Returns the layer's current state; during a transition, the state that is being left.</summary>
    public AnimatorStateInfo CurrentState(int layer = 0) => layer < players.Length ? players[layer].Info : default;

    public bool InTransition(int layer = 0) => layer < players.Length && players[layer].Next != null;

    /// <summary>Returns the first state behaviour of the given class, or null.</summary>
    public T? GetBehaviour<T>()
        where T : StateBehaviour
    {
        foreach (var own in Behaviours)
        foreach (var behaviour in own)
            if (behaviour is T found)
                return found;
        return null;
    }

    /// <summary>Fills the list with all behaviours of that class or interface, in the order of their states.</summary>
    public void GetBehaviours<T>(List<T> into)
        where T : class
    {
        into.Clear();
        foreach (var own in Behaviours)
        foreach (var behaviour in own)
            if (behaviour is T found)
                into.Add(found);
    }

    void Set(int hash, float value)
    {
        if (controller is null || GameObject is not { ActiveInHierarchy: true })
            return;
        int i = controller.Graph.Find(hash);
        if (i >= 0)
            values[i] = value;
    }

    float Get(int hash)
    {
        int i = controller?.Graph.Find(hash) ?? -1;
        return i < 0 ? 0 : values[i];
    }
}
