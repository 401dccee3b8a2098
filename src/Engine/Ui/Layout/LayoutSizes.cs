namespace Engine;

/// <summary>What an element or a group asks for along one axis.</summary>
public readonly record struct LayoutSizes(float Min, float Preferred, float Flexible)
{
    /// <summary>The sizes for an element that is forced to take its share of the free space.</summary>
    public LayoutSizes Expanded => this with { Flexible = Math.Max(1, Flexible) };
}
