namespace Engine;

/// <summary>The sizes that an element reports to layout groups. A negative size means no preference.</summary>
public interface ILayoutElement
{
    float MinWidth { get; }
    float PreferredWidth { get; }
    float FlexibleWidth { get; }
    float MinHeight { get; }
    float PreferredHeight { get; }
    float FlexibleHeight { get; }
    int LayoutPriority { get; }

    /// <summary>Measures the element. Children are measured before parents, the horizontal axis before the vertical.</summary>
    void CalculateInputHorizontal() { }
    void CalculateInputVertical() { }
}

public interface ILayoutIgnorer
{
    bool IgnoreLayout { get; }
}

/// <summary>A component that places its object or the children; parents come first.</summary>
public interface ILayoutController
{
    void SetLayoutHorizontal();
    void SetLayoutVertical();
}

/// <summary>A controller that places only its own object, before the layout groups on that object run.</summary>
public interface ILayoutSelfController : ILayoutController;

/// <summary>A controller that sizes its own object by what the children ask for, so that a change of theirs is one of its own.</summary>
public interface ILayoutChildrenFitter : ILayoutSelfController;
