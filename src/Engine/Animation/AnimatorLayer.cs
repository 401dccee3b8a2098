namespace Engine;

public sealed class AnimatorLayer
{
    public string Name { get; init; } = "Base Layer";
    public string Start { get; set; } = "";
    public List<AnimatorState> States { get; } = [];

    /// <summary>Transitions that may be taken from every state; into the state itself only by a trigger.</summary>
    public List<AnimatorTransition> FromAny { get; } = [];
}
