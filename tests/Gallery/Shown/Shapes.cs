/*
 * Lays out ten cells on one sheet, each with a custom graphic: round and rectangular cut-outs of a
 * picture, a ring, a clickable polygon, a six-value figure and two trees of lines. Play makes the
 * sheet first, because Cell hangs its cards on that field. Portrait, Hexagon and Tree build on
 * Cell and differ in what they add to it. The cell number alone sets the position, so two cells
 * must not share one.
 */
using System.Collections;
using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class Shapes : ClientScene
{
    Transform sheet = null!;

    public override string Name => "shapes";
    public override string Shows => "discs, rings, polygons and the lines of a tree";
    public override float SettleTime => 1.5f;

    protected override IEnumerator Play()
    {
        sheet = Box(UGUIUtil.AddCommonRoot()!, "Sheet", 20, 20, 1098, 600, Paper).Transform;
        // The plain image comes first, as a measure for the cut-outs of the same picture beside
        // it.
        Portrait<Image>(0, "the sprite");
        Portrait<UICircleImage>(1, "disc").Segements = 48;
        Portrait<UICircleImage>(2, "three quarters").FillPercent = 0.8f;
        var square = Portrait<UICircleImage>(3, "rectangle");
        square.masktype = UICircleImage.MaskType.square;
        square.wide = 110;
        square.high = 60;
        Portrait<Image>(4, "without its empty rim").GameObject.AddComponent<PackImage>();

        var ring = Cell<UICircleImage>(5, "ring");
        ring.Fill = false;
        ring.Thickness = 14;
        ring.Segements = 60;
        ring.FillPercent = 0.7f;
        ring.Color = Red;

        var polygon = Cell<CustomImage>(6, "polygon, to click");
        // The corners lie within 65 units of the middle, inside the 150-unit shape.
        polygon.LoadPoints([new(60, 10), new(15, 25), new(-5, 65), new(-65, 20), new(-30, -55), new(40, -45)]);
        polygon.Color = Red;
        polygon.AddClick(_ => polygon.Color = polygon.Color == Red ? Ink : Red, null);

        Hexagon([1, 0.6f, 0.9f, 0.4f, 0.8f, 0.7f]);
        Tree(8, "lines to their targets", touchTarget: true);
        Tree(9, "lines that end halfway", touchTarget: false);
        // Nothing here waits, but the method needs a yield to count as an iterator.
        yield break;
    }

    /// <summary>
    /// Places a card in a grid of five columns and returns the component on a 150-unit shape inside
    /// it. Number 7 falls in column 2 of the second row: x = 22 + 2 * 214 = 450 and y = 70 + 280 =
    /// 350. The caption sits 30 units above the card.
    /// </summary>
    T Cell<T>(int number, string caption)
        where T : Component, new()
    {
        var card = Box(sheet, caption, 22 + number % 5 * 214, 70 + number / 5 * 280, 198, 210, Gold.WithAlpha(0.25f));
        Label(card.Transform, caption, 4, -30, 200, 28, 18);
        var shape = GameObject.NewElement("Shape", card.Transform);
        shape.Rect!.SizeDelta = new(150, 150);
        return shape.AddComponent<T>();
    }

    T Portrait<T>(int number, string caption)
        where T : Image, new()
    {
        var image = Cell<T>(number, caption);
        LuaUtil.SetImage(image, "tongyong", "frame");
        return image;
    }

    void Hexagon(float[] values)
    {
        var figure = Cell<HexagonsImage>(7, "six values");
        figure.SixColor = Red.WithAlpha(0.7f);
        figure.centerpos = GameObject.NewElement("Centre", figure.Transform);
        // One marker is made per value, so this array is as long as the one below.
        figure.Targetpos = [.. values.Select(_ => GameObject.NewElement("Marker", figure.Transform))];
        figure.pos = [.. values.Select((value, i) => Dot(figure.Transform, 85 * value * Direction(i), 10).GameObject)];

        // Corner 0 points straight up and the rest follow clockwise in steps of 60 degrees. Value
        // 0.6 at corner 1 gives 51 * (0.87, 0.5), a dot near (44, 26).
        static Vector2 Direction(int corner) => new(MathF.Sin(corner * MathF.PI / 3), MathF.Cos(corner * MathF.PI / 3));
    }

    void Tree(int number, string caption, bool touchTarget)
    {
        var pieces = Cell<CanvasGroup>(number, caption).GameObject;
        var card = pieces.Transform.Parent!;
        var piece = Dot(card, default, 1);
        // The piece is a template for the lines, hidden so that it does not show itself.
        piece.GameObject.SetActive(false);
        piece.GameObject.GetComponent<Image>()!.Color = Red;
        piece.Pivot = new(0.5f, 1); // upright pieces reach downwards
        var line = Dot(card, new(0, 70), 28).GameObject.AddComponent<UITouchLine>();
        // The settings must be in place before the draw call below, which takes the targets and
        // one number for each.
        line.minLen = 5;
        line.lineItem = piece.GameObject;
        line.lineParent = pieces;
        line.touchTarget = touchTarget;
        line.DrawWithDiffrentStatus(
            [Dot(card, new(-65, -70), 28), Dot(card, new(0, -70), 28), Dot(card, new(65, -70), 28)],
            null,
            [1, 2, 3]
        );
    }

    static RectTransform Dot(Transform parent, Vector2 at, float size)
    {
        var dot = GameObject.NewElement("Dot", parent).AddComponent<Image>();
        dot.Color = Ink;
        dot.Rect.SizeDelta = new(size);
        dot.Rect.AnchoredPosition = at;
        return dot.Rect;
    }
}
