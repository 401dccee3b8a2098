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

/// <summary>Sizes of an element: the enabled answer of highest priority that is not negative.</summary>
public static class LayoutUtility
{
    public static float Min(RectTransform rect, RectAxis axis) => Math.Max(0, Best(rect, axis == RectAxis.Horizontal ? Value.MinWidth : Value.MinHeight));
    /// <summary>Never below the minimum.</summary>
    public static float Preferred(RectTransform rect, RectAxis axis) =>
        Math.Max(Min(rect, axis), Best(rect, axis == RectAxis.Horizontal ? Value.PreferredWidth : Value.PreferredHeight));
    public static float Flexible(RectTransform rect, RectAxis axis) => Math.Max(0, Best(rect, axis == RectAxis.Horizontal ? Value.FlexibleWidth : Value.FlexibleHeight));

    /// <summary>The children that are laid out: active ones, unless every component on them that may say so says that layout ignores them.</summary>
    public static void CollectChildren(RectTransform parent, List<RectTransform> into)
    {
        into.Clear();
        for (int i = 0; i < parent.ChildCount; i++)
            if (parent.GetChild(i) is RectTransform child && child.GameObject.ActiveInHierarchy && !IsIgnored(child)) into.Add(child);
    }

    internal static (float Min, float Preferred, float Flexible) Sizes(RectTransform rect, RectAxis axis) =>
        (Min(rect, axis), Preferred(rect, axis), Flexible(rect, axis));

    enum Value { MinWidth, PreferredWidth, FlexibleWidth, MinHeight, PreferredHeight, FlexibleHeight }

    static float Best(RectTransform rect, Value which)
    {
        float best = -1;
        int priority = int.MinValue;
        var components = rect.GameObject.Components;
        for (int i = 0; i < components.Length; i++)
        {
            if (components[i] is not ILayoutElement element || !components[i].IsActive) continue;
            int p = element.LayoutPriority;
            if (p < priority) continue;
            float value = Read(element, which);
            if (value < 0 || p == priority && value <= best) continue;
            (best, priority) = (value, p);
        }
        return best;
    }

    static float Read(ILayoutElement e, Value which) => which switch
    {
        Value.MinWidth => e.MinWidth,
        Value.PreferredWidth => e.PreferredWidth,
        Value.FlexibleWidth => e.FlexibleWidth,
        Value.MinHeight => e.MinHeight,
        Value.PreferredHeight => e.PreferredHeight,
        _ => e.FlexibleHeight,
    };

    static bool IsIgnored(RectTransform child)
    {
        bool asked = false;
        var components = child.GameObject.Components;
        for (int i = 0; i < components.Length; i++)
        {
            if (components[i] is not ILayoutIgnorer ignorer) continue;
            if (!ignorer.IgnoreLayout) return false;
            asked = true;
        }
        return asked;
    }
}
