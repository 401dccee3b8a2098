namespace Engine;

/// <summary>Layout and mesh rebuild of a frame.</summary>
internal static class CanvasFrame
{
    public static void Run()
    {
        GlyphAtlas.NextFrame();
        foreach (var label in unfinished)
            label.MarkVerticesDirty();
        unfinished.Clear();
        Update();
    }

    public static void Reset()
    {
        Canvas.ResetAll();
        LayoutRebuilder.Reset();
        GlyphAtlas.Reset();
        waiting.Clear();
        unfinished.Clear();
        trees.Clear();
        treeVersion = -1;
    }

    /// <summary>Adds the canvases that the list's camera sees; a list without a camera gets the overlay canvases.</summary>
    public static void Collect(DrawList list) => CanvasPainter.Collect(list);

    /// <summary>The trees of all root canvases, oldest first.</summary>
    public static List<CanvasTree> Trees
    {
        get
        {
            if (treeVersion != Transform.LatestTreeVersion)
                RefreshTrees();
            return trees;
        }
    }

    /// <summary>Queues the graphic's mesh for this frame's rebuild.</summary>
    public static void Await(Graphic graphic) => waiting.Add(graphic);

    /// <summary>Rebuilds a label in the next frame, because its mesh lacks glyphs for which this frame had no time.</summary>
    public static void FinishNextFrame(Text label) => unfinished.Add(label);

    public static void Update()
    {
        for (int i = 0; i < Canvas.List.Count; i++)
            if (Canvas.List[i].IsRoot)
                Canvas.List[i].Fit();
        LayoutRebuilder.RunPending();
        RebuildMeshes();
        if (glyphGeneration != GlyphAtlas.Generation)
            RenewGlyphs();
    }

    /// <summary>Marks all visible labels for a rebuild, after their glyphs or their font have changed.</summary>
    public static void MarkTexts(bool withLayout)
    {
        foreach (var tree in Trees)
        foreach (var part in tree.Parts)
        foreach (var item in part.Items)
        {
            if (item is not { Step: CanvasStep.Graphic, Target: Text text })
                continue;
            text.MarkVerticesDirty();
            if (withLayout)
                text.MarkLayoutDirty();
        }
    }

    static readonly List<CanvasTree> trees = [];
    static readonly List<Text> unfinished = [];
    static List<Graphic> waiting = [];
    static List<Graphic> building = [];
    static int treeVersion = -1;
    static int glyphGeneration;
    static bool isBuilding;

    static void RebuildMeshes()
    {
        if (isBuilding)
            return; // a mesh that is being built asked for a full update: the other meshes follow anyway
        isBuilding = true;
        (waiting, building) = (building, waiting);
        foreach (var graphic in building)
        {
            if (!graphic.IsActive)
            {
                graphic.Forget();
                continue;
            }
            try
            {
                graphic.Rebuild();
            }
            catch (Exception e)
            {
                Failures.Report(graphic, "mesh", e);
            }
        }
        building.Clear();
        isBuilding = false;
    }

    /// <summary>
    /// Rebuilds the visible labels after glyph pages were emptied. The rebuild may empty further pages, so it runs up to three times.
    /// </summary>
    static void RenewGlyphs()
    {
        for (int round = 0; round < 3 && glyphGeneration != GlyphAtlas.Generation; round++)
        {
            glyphGeneration = GlyphAtlas.Generation;
            MarkTexts(withLayout: false);
            Font.RaiseRebuilt();
            RebuildMeshes();
        }
    }

    static void RefreshTrees()
    {
        treeVersion = Transform.LatestTreeVersion;
        trees.Clear();
        foreach (var canvas in Canvas.List)
        {
            if (!canvas.IsRoot)
                continue;
            canvas.Tree.Refresh();
            trees.Add(canvas.Tree);
        }
    }
}
