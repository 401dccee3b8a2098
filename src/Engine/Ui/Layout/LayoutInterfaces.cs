namespace Engine;

/// <summary>Sizes that layout groups ask for. Negative: no opinion.</summary>
public interface ILayoutElement
{
    float MinWidth { get; }
    float PreferredWidth { get; }
    float FlexibleWidth { get; }
    float MinHeight { get; }
    float PreferredHeight { get; }
    float FlexibleHeight { get; }
    int LayoutPriority { get; }

    /// <summary>Measures, children first; horizontal before vertical.</summary>
    void CalculateInputHorizontal() { }
    void CalculateInputVertical() { }
}

public interface ILayoutIgnorer
{
    bool IgnoreLayout { get; }
}

/// <summary>Places itself or its children; parents come first.</summary>
public interface ILayoutController
{
    void SetLayoutHorizontal();
    void SetLayoutVertical();
}

/// <summary>Places itself only, before the groups.</summary>
public interface ILayoutSelfController : ILayoutController;
