namespace Engine;

/// <summary>Finds the layout sizes of an object: each is the non-negative value of the enabled element with the highest priority.</summary>
public static class LayoutUtility
{
    public static float Min(RectTransform rect, RectAxis axis) => Sizes(rect, axis).Min;

    /// <summary>Returns the preferred size, which is never below the minimum.</summary>
    public static float Preferred(RectTransform rect, RectAxis axis) => Sizes(rect, axis).Preferred;

    public static float Flexible(RectTransform rect, RectAxis axis) => Sizes(rect, axis).Flexible;

    /// <summary>
    /// Collects the children that are laid out: the active ones, except a child whose <see cref="ILayoutIgnorer"/> components all say to
    /// ignore it.
    /// </summary>
    public static void CollectChildren(RectTransform parent, List<RectTransform> into)
    {
        into.Clear();
        for (int i = 0; i < parent.ChildCount; i++)
            if (parent.GetChild(i) is RectTransform child && child.GameObject.ActiveInHierarchy && !IsIgnored(child))
                into.Add(child);
    }

    /// <summary>Returns the minimum, preferred and flexible size in one pass, for groups that ask every child.</summary>
    public static LayoutSizes Sizes(RectTransform rect, RectAxis axis)
    {
        Answer min = new();
        Answer preferred = new();
        Answer flexible = new();
        bool across = axis == RectAxis.Horizontal;
        var components = rect.GameObject.Components;
        for (int i = 0; i < components.Length; i++)
        {
            if (components[i] is not ILayoutElement e || !components[i].IsActive)
                continue;
            int priority = e.LayoutPriority;
            min.Take(across ? e.MinWidth : e.MinHeight, priority);
            preferred.Take(across ? e.PreferredWidth : e.PreferredHeight, priority);
            flexible.Take(across ? e.FlexibleWidth : e.FlexibleHeight, priority);
        }
        return new(Math.Max(0, min.Value), Math.Max(Math.Max(0, min.Value), preferred.Value), Math.Max(0, flexible.Value));
    }

    /// <summary>Lets the components that size their own object do so now, from what its elements have measured.</summary>
    internal static void Fit(RectTransform rect, RectAxis axis)
    {
        var components = rect.GameObject.Components;
        for (int i = 0; i < components.Length; i++)
        {
            if (components[i] is not ILayoutSelfController fitter || !components[i].IsActive)
                continue;
            if (axis == RectAxis.Horizontal)
                fitter.SetLayoutHorizontal();
            else
                fitter.SetLayoutVertical();
        }
    }

    /// <summary>The winning size among an object's layout elements: the highest priority wins, then the largest size.</summary>
    struct Answer()
    {
        public float Value = -1;
        int priority = int.MinValue;

        public void Take(float value, int priority)
        {
            if (value < 0 || priority < this.priority || (priority == this.priority && value <= Value))
                return;
            Value = value;
            this.priority = priority;
        }
    }

    static bool IsIgnored(RectTransform child)
    {
        bool asked = false;
        var components = child.GameObject.Components;
        for (int i = 0; i < components.Length; i++)
        {
            if (components[i] is not ILayoutIgnorer ignorer)
                continue;
            if (!ignorer.IgnoreLayout)
                return false;
            asked = true;
        }
        return asked;
    }
}
