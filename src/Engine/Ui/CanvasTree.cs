namespace Engine;

enum CanvasStep : byte
{
    Graphic,
    BeginClip,
    EndClip,
    BeginShape,
    EndShape,
}

/// <summary>One step of drawing a canvas. <see cref="Group"/> is the innermost fading group, or -1.</summary>
readonly record struct CanvasItem(CanvasStep Step, Component Target, int Group, bool TakesInput);

/// <summary>What a canvas with an order of its own draws, in tree order.</summary>
sealed class CanvasPart : IDrawable
{
    public Canvas Canvas = null!;
    public CanvasTree Tree = null!;
    public readonly List<CanvasItem> Items = [];

    public void Draw(Painter painter, int part) => CanvasPainter.Draw(this, painter);
}

/// <summary>All elements of a root canvas, flattened. Made anew when anything below changed its place in the tree.</summary>
sealed class CanvasTree(Canvas root)
{
    public Canvas Root => root;
    public List<CanvasPart> Parts => parts;

    public void Refresh()
    {
        if (version == root.Transform.TreeVersion)
            return;
        version = root.Transform.TreeVersion;
        Clear();
        Visit(root.Transform, StartPart(root), -1, TakesInput(root));
    }

    /// <summary>Computes the current alpha of every group, including the groups above it.</summary>
    public void MeasureGroups()
    {
        for (int i = 0; i < groups.Count; i++)
        {
            var (group, above, _) = groups[i];
            float alpha = above < 0 ? 1 : groups[above].Alpha;
            groups[i] = (group, above, alpha * Math.Clamp(group.Alpha, 0, 1));
        }
    }

    public float AlphaOf(int group) => group < 0 ? 1 : groups[group].Alpha;

    readonly Stack<CanvasPart> freeParts = new();
    readonly List<CanvasPart> parts = [];
    readonly List<(CanvasGroup Group, int Above, float Alpha)> groups = [];

    int version = -1;

    void Clear()
    {
        // last first, so that each canvas gets its former part again, whose list already has the right capacity
        for (int i = parts.Count - 1; i >= 0; i--)
        {
            parts[i].Items.Clear();
            freeParts.Push(parts[i]);
        }
        parts.Clear();
        groups.Clear();
    }

    CanvasPart StartPart(Canvas canvas)
    {
        var part = freeParts.Count > 0 ? freeParts.Pop() : new CanvasPart();
        part.Canvas = canvas;
        part.Tree = this;
        parts.Add(part);
        return part;
    }

    static bool TakesInput(Canvas canvas) => canvas.GetComponent<GraphicRaycaster>() is { IsActive: true };

    void Visit(Transform node, CanvasPart part, int group, bool takesInput)
    {
        Graphic? graphic = null;
        RectMask? clip = null;
        StencilMask? shape = null;
        foreach (var c in node.GameObject.Components)
        {
            if (!c.IsActive)
            {
                if (c is Canvas)
                    return; // a canvas that is switched off hides all below
                continue;
            }
            switch (c)
            {
                case Graphic g:
                    graphic ??= g;
                    break;
                case RectMask m:
                    clip = m;
                    break;
                case StencilMask m:
                    shape = m;
                    break;
                case CanvasGroup g:
                    groups.Add((g, group, 1));
                    group = groups.Count - 1;
                    break;
                case Canvas canvas when !ReferenceEquals(canvas, part.Canvas):
                    takesInput = TakesInput(canvas);
                    if (canvas.OverrideSorting)
                        part = StartPart(canvas);
                    break;
            }
        }
        // a stencil mask needs a graphic on the same object
        if (graphic is null)
            shape = null;
        if (shape is not null)
            part.Items.Add(new(CanvasStep.BeginShape, graphic!, group, false));
        if (graphic is not null && (shape is null or { ShowGraphic: true }))
            part.Items.Add(new(CanvasStep.Graphic, graphic, group, takesInput));
        if (clip is not null)
            part.Items.Add(new(CanvasStep.BeginClip, clip, group, false));
        for (int i = 0; i < node.ChildCount; i++)
            if (node.GetChild(i) is var child && child.GameObject.ActiveInHierarchy)
                Visit(child, part, group, takesInput);
        if (clip is not null)
            part.Items.Add(new(CanvasStep.EndClip, clip, group, false));
        if (shape is not null)
            part.Items.Add(new(CanvasStep.EndShape, shape, group, false));
    }
}
