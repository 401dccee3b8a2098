namespace Engine;

public sealed class AnimatorState
{
    public string Name { get; init; } = "";
    public AnimationClip? Clip { get; set; }
    public float Speed { get; set; } = 1;
    public List<AnimatorTransition> Transitions { get; } = [];

    /// <summary>
    /// The <see cref="StateBehaviour"/>s on this state: "Class", or "Class.field=value" with a value for one authored field.
    /// </summary>
    public List<string> Behaviours { get; } = [];
}
