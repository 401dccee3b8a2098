/*
 * Brings canvases to the screen in two stages. Collect picks the root canvases that a list's
 * camera sees and adds their parts with sorting keys. Draw plays the flat steps of one part on the
 * painter, where begin and end steps enclose the graphics that they clip or mask.
 */
namespace Engine;

/// <summary>Draws the elements of a canvas into the list of its camera.</summary>
static class CanvasPainter
{
    public static void Collect(DrawList list)
    {
        foreach (var tree in CanvasFrame.Trees)
        {
            var root = tree.Root;
            if (!Sees(list.Camera, root))
                continue;
            tree.MeasureGroups();
            // The keys come from the part's own canvas, so a nested canvas can sort apart from its
            // root.
            foreach (var part in tree.Parts)
                list.AddCanvas(part, 0, part.Canvas.SortingLayer, part.Canvas.SortingOrder);
        }
    }

    /// <summary>
    /// Without a camera only overlays count. A camera needs the root's layer in its mask, bit 32
    /// for layer 5; a world space canvas then shows in any such camera, another one only in its
    /// own.
    /// </summary>
    static bool Sees(Camera? camera, Canvas root)
    {
        if (camera is null)
            return root.IsOverlay;
        if (root.IsOverlay || (camera.CullingMask & (1 << root.GameObject.Layer)) == 0)
            return false;
        return root.WorldSpace || ReferenceEquals(root.Camera, camera);
    }

    public static void Draw(CanvasPart part, Painter painter)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        // The span reads the list's own storage, so items must not be added or removed during the
        // loop.
        foreach (ref readonly var item in System.Runtime.InteropServices.CollectionsMarshal.AsSpan(part.Items))
        {
            switch (item.Step)
            {
                case CanvasStep.Graphic:
                    float alpha = part.Tree.AlphaOf(item.Group);
                    if (alpha > InvisibleAlpha)
                        Draw((Graphic)item.Target, painter, part.Tree.Root, alpha);
                    break;
                case CanvasStep.BeginClip:
                    ((RectTransform)item.Target.Transform).GetWorldCorners(corners);
                    painter.PushClip(corners);
                    break;
                case CanvasStep.EndClip:
                    painter.PopClip();
                    break;
                case CanvasStep.BeginShape:
                    painter.BeginMask();
                    // Alpha is 1 whatever the group's fade, so fading does not change the mask.
                    Draw((Graphic)item.Target, painter, part.Tree.Root, 1);
                    painter.UseMask();
                    break;
                case CanvasStep.EndShape:
                    painter.PopMask();
                    break;
            }
        }
    }

    /// <summary>Elements up to this alpha are not drawn: half of the smallest step that the screen can show.</summary>
    const float InvisibleAlpha = 0.5f / 255;

    /// <summary>
    /// Catches per graphic, so that after a failure the later steps still run, among them the
    /// UseMask, PopClip and PopMask that close what was begun.
    /// </summary>
    static void Draw(Graphic graphic, Painter painter, Canvas root, float alpha)
    {
        try
        {
            DrawMesh(graphic, painter, root, alpha);
        }
        catch (Exception e)
        {
            Failures.Report(graphic, "drawing", e);
        }
    }

    static void DrawMesh(Graphic graphic, Painter painter, Canvas root, float alpha)
    {
        // Comes before the check for empty corners, so that a label without a mesh is marked too.
        if (graphic is Text { Layout.HasRoomAgain: true })
            graphic.MarkVerticesDirty();
        var corners = graphic.Corners;
        if (corners.IsEmpty)
            return;
        var place = graphic.Transform.LocalToWorld;
        if (graphic is Text text)
            text.BeforeDrawing(root, ref place);
        var material = graphic.Material != null ? graphic.Material : graphic.PictureMaterial;
        if (graphic.HasPages)
            GlyphAtlas.Draw(painter, corners, place, material, alpha);
        else
            painter.Quads(corners, place, graphic.MainTexture, material, alpha);
    }
}
