namespace Engine;

/// <summary>
/// The states, clips and transitions that an animator plays. Many animators share one controller, which must be complete before its first
/// use.
/// </summary>
public sealed class AnimatorController : EngineObject
{
    AnimatorGraph? graph;

    public List<AnimatorParameter> Parameters { get; } = [];
    public List<AnimatorLayer> Layers { get; } = [];
    public List<AnimationClip> Clips { get; } = [];

    internal AnimatorGraph Graph => graph ??= new(this);
}

public enum ParameterKind
{
    Int,
    Float,
    Bool,
    Trigger,
}

public sealed record AnimatorParameter(string Name, ParameterKind Kind, float Default = 0);
