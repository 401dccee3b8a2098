/*
 * Draws a grid of 32 cards, one for each ease number, with the curve plotted as 41 small dots. A
 * larger red dot runs along each plot. Two tweens move it: one drives the height by the ease
 * shown, the other the sideways way by ease 1. Both last 1.6 s with the same loop settings, so the
 * runner stays on the plotted curve.
 */
using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class EaseCurves : GalleryScene
{
    const int Columns = 8;
    static readonly Vector2 cell = new(136, 150);

    public override string Name => "eases";
    public override string Shows => "the 32 ways of a tween, each with a dot that runs along";
    public override float SettleTime => 0.8f;

    public override void Build()
    {
        var root = Open();
        for (int ease = 0; ease < 32; ease++)
        {
            // Ease 13 lands in column 5, row 1: x = 25 + 5 * 136 = 705, y = 20 + 150 = 170.
            var box = Box(root, "Ease", 25 + ease % Columns * cell.X, 20 + ease / Columns * cell.Y, cell.X - 10, cell.Y - 10, Paper);
            Label(box.Transform, ease.ToString(), 8, 4, 60, 22, 18, Red);
            var graph = Element(box.Transform, "Graph", 16, 45, cell.X - 42, 60);
            for (int i = 0; i <= 40; i++)
                Dot(graph, i / 40f, Engine.Tween.EaseValue(ease, i / 40f), 3, Shade with { R = 0.7f });
            var runner = Dot(graph, 0, 0, 12, Red);
            Tween.Anchored(runner, new(0, graph.Size.Y), 1.6f).Ease(ease).Loops(-1, true);
            // Replaces X alone and keeps the current Y, because the tween above moves the same
            // AnchoredPosition.
            Tween
                .Value(() => 0f, x => runner.AnchoredPosition = runner.AnchoredPosition with { X = x }, graph.Size.X, 1.6f)
                .Ease(1)
                .Loops(-1, true)
                .Owner(runner);
        }
    }

    /// <summary>
    /// Anchors at the lower left corner, so value 0 lies on the bottom edge. An ease that
    /// overshoots to 1.1 is drawn at 66 in a graph 60 high, since nothing clamps it.
    /// </summary>
    static RectTransform Dot(RectTransform graph, float t, float value, float size, Color color)
    {
        var dot = Box(graph, "Dot", 0, 0, size, size, color).Rect;
        dot.AnchorMin = Vector2.Zero;
        dot.AnchorMax = Vector2.Zero;
        dot.Pivot = new(0.5f);
        dot.AnchoredPosition = new(t * graph.Size.X, value * graph.Size.Y);
        dot.SizeDelta = new(size);
        return dot;
    }
}
