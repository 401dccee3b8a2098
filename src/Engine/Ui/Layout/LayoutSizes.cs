namespace Engine;

/// <summary>What an element or a group asks for along one axis.</summary>
public readonly record struct LayoutSizes(float Min, float Preferred, float Flexible)
{
    /// <summary>The same for an element that is made to take its share of the free space.</summary>
    public LayoutSizes Expanded => this with { Flexible = Math.Max(1, Flexible) };
}
