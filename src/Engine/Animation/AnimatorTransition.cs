namespace Engine;

public enum ConditionKind
{
    IsTrue,
    IsFalse,
    Equal,
    NotEqual,
    Greater,
    Less,
}

public sealed record AnimatorCondition(string Parameter, ConditionKind Kind, float Value = 0);

public sealed class AnimatorTransition
{
    public string To { get; init; } = "";

    /// <summary>The fraction of the clip after which the transition may start; negative for any time.</summary>
    public float ExitTime { get; set; } = -1;

    /// <summary>The length of the blend in seconds.</summary>
    public float Duration { get; set; } = 0.1f;
    public List<AnimatorCondition> Conditions { get; } = [];
}
