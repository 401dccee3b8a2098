namespace Engine;

/// <summary>What an animator plays: states, their clips, and the ways between them. Many animators share one.</summary>
public sealed class AnimatorController : EngineObject
{
    public List<AnimatorParameter> Parameters { get; } = [];
    public List<AnimatorLayer> Layers { get; } = [];
    public List<AnimationClip> Clips { get; } = [];
}

public enum ParameterKind { Int, Float, Bool, Trigger }
public sealed record AnimatorParameter(string Name, ParameterKind Kind, float Default = 0);

public sealed class AnimatorLayer
{
    public string Name { get; init; } = "Base Layer";
    public string Start { get; set; } = "";
    public List<AnimatorState> States { get; } = [];
    /// <summary>Ways that may be taken from every state.</summary>
    public List<AnimatorTransition> FromAny { get; } = [];
}

public sealed class AnimatorState
{
    public string Name { get; init; } = "";
    public AnimationClip? Clip { get; set; }
    public float Speed { get; set; } = 1;
    public List<AnimatorTransition> Transitions { get; } = [];
    /// <summary>Class names of the <see cref="StateBehaviour"/>s on this state.</summary>
    public List<string> Behaviours { get; } = [];
}

public enum ConditionKind { IsTrue, IsFalse, Equal, NotEqual, Greater, Less }
public sealed record AnimatorCondition(string Parameter, ConditionKind Kind, float Value = 0);

public sealed class AnimatorTransition
{
    public string To { get; init; } = "";
    /// <summary>Part of the clip after which the way opens; negative: at any time.</summary>
    public float ExitTime { get; set; } = -1;
    /// <summary>Seconds of blending.</summary>
    public float Duration { get; set; } = 0.1f;
    public List<AnimatorCondition> Conditions { get; } = [];
}

/// <summary>A motion of named joints below the animator's object, with events.</summary>
public sealed class AnimationClip : EngineObject
{
    public float Length { get; set; }
    public bool Loop { get; set; }
    public List<ClipTrack> Tracks { get; } = [];
    public List<ClipEvent> Events { get; } = [];
}

public enum TrackKind { Position, Rotation, Scale, Alpha, Float }
/// <summary>Keys of one value of one joint: vectors in x to z, rotations as quaternions. <c>Property</c> names the authored float of "Component.field".</summary>
public sealed record ClipTrack(string Path, TrackKind Kind, float[] Times, Vector4[] Values, string? Property = null);
public sealed record ClipEvent(float Time, string Method, object? Argument = null);

public readonly record struct AnimatorStateInfo(int NameHash, int FullPathHash, float NormalizedTime, float Length, bool Loop)
{
    public bool IsName(string name) => throw new NotImplementedException();
}

/// <summary>Sits on a state of a graph; each animator has copies of its own.</summary>
public abstract class StateBehaviour
{
    public virtual void OnStateEnter(Animator animator, AnimatorStateInfo state, int layer) { }
    public virtual void OnStateExit(Animator animator, AnimatorStateInfo state, int layer) { }
    /// <summary>The graph itself was left: the animator was switched off or got another one.</summary>
    public virtual void OnMachineExit(Animator animator) { }
}

public enum AnimatorCulling { AlwaysAnimate, CullTransforms }

/// <summary>Plays a controller on the objects below. Missing parameters are ignored; on an inactive object nothing happens.</summary>
public sealed class Animator : Component
{
    [Authored] public AnimatorController? Controller { get; set; }
    [Authored] public float Speed { get; set; } = 1;
    [Authored] public bool UnscaledTime { get; set; }
    [Authored] public AnimatorCulling Culling { get; set; }

    /// <summary>Stable over runs: for parameters, state names and full paths ("Base Layer.idle").</summary>
    public static int StringToHash(string text) => throw new NotImplementedException();

    public void Play(string state, int layer = 0, float normalizedTime = 0) => throw new NotImplementedException();
    /// <summary>Blends over seconds into the state, which begins at <paramref name="start"/> seconds.</summary>
    public void CrossFade(string state, float seconds, float start = 0) => throw new NotImplementedException();
    /// <summary>Advances at once by dt.</summary>
    public void Step(float dt) => throw new NotImplementedException();
    public IReadOnlyList<AnimationClip> Clips => throw new NotImplementedException();

    public void SetInt(string name, int value) => SetInt(StringToHash(name), value);
    public void SetInt(int hash, int value) => throw new NotImplementedException();
    public int GetInt(string name) => GetInt(StringToHash(name));
    public int GetInt(int hash) => throw new NotImplementedException();
    public void SetFloat(string name, float value) => SetFloat(StringToHash(name), value);
    public void SetFloat(int hash, float value) => throw new NotImplementedException();
    public float GetFloat(string name) => GetFloat(StringToHash(name));
    public float GetFloat(int hash) => throw new NotImplementedException();
    public void SetBool(string name, bool value) => SetBool(StringToHash(name), value);
    public void SetBool(int hash, bool value) => throw new NotImplementedException();
    public bool GetBool(string name) => GetBool(StringToHash(name));
    public bool GetBool(int hash) => throw new NotImplementedException();
    public void SetTrigger(string name) => SetTrigger(StringToHash(name));
    public void SetTrigger(int hash) => throw new NotImplementedException();
    public void ResetTrigger(string name) => ResetTrigger(StringToHash(name));
    public void ResetTrigger(int hash) => throw new NotImplementedException();

    public AnimatorStateInfo CurrentState(int layer = 0) => throw new NotImplementedException();
    public bool InTransition(int layer = 0) => throw new NotImplementedException();
    /// <summary>The first behaviour of that class, or null.</summary>
    public T? GetBehaviour<T>() where T : StateBehaviour => throw new NotImplementedException();
}

public enum ClipWrap { Once = 1, Loop = 2, PingPong = 4, Default = 0, ClampForever = 8 }

/// <summary>The plain player of single clips.</summary>
public sealed class ClipPlayer : Component
{
    [Authored] public AnimationClip? Clip { get; set; }
    [Authored] public AnimationClip[] Clips { get; set; } = [];
    [Authored] public bool PlayOnStart { get; set; } = true;
    [Authored] public ClipWrap Wrap { get; set; }
    public bool IsPlaying => throw new NotImplementedException();
    /// <summary>The default clip, or one by name; false when there is none.</summary>
    public bool Play(string? clip = null) => throw new NotImplementedException();
    public void Stop() => throw new NotImplementedException();
}
