/*
 * Times a TextWithIcon from new markup to the end of a frame, with one label, one canvas and one
 * sprite kept through all passes.
 */
using Engine;
using uiext;

namespace Bench.Quick;

internal static class RichTextFigures
{
    public static readonly Figure[] Figures = [new("lay out 500 characters with ten links and ten icons", 220, "µs", LayOut)];

    /// <summary>
    /// Times the layout of a new text, from its markup to its mesh. No atlas is open, so the pictures are put on their images by hand.
    /// </summary>
    private static Reading LayOut()
    {
        Figure.EmptyWorld();
        var root = GameObject.NewElement("root");
        root.AddComponent<Canvas>().ReferenceHeight = 640;
        var label = GameObject.NewElement("label", root.Transform).AddComponent<TextWithIcon>();
        label.Rect.SizeDelta = new(600, 600);
        label.hasUnderLine = true;
        var sprite = Sprite.Of(new Texture2D(32, 32));
        // Ten characters four times and five more make 45; with the four of the link and the icon
        // a line has 50, so ten lines make 500.
        string words = string.Concat(Enumerable.Repeat("雁回关外黑石寨，主公", 4)) + "获得了宝物";
        string line = words + "<a href=item_1><color=#b8402f>青龙宝刀</color></a><quad img=emoji.e3 size=28 />";
        string body = string.Concat(Enumerable.Repeat(line, 10));
        string[] texts = [body, "新" + body];
        return Figure.Nanoseconds(
                count =>
                {
                    for (int i = 0; i < count; i++)
                    {
                        // Switching between two texts gives the label one that differs from its
                        // present text in each pass, so that no layout can be skipped as
                        // unchanged.
                        label.text = label.text == texts[0] ? texts[1] : texts[0];
                        for (int icon = 0; icon < 10; icon++)
                            label.GetImage(icon)!.Sprite = sprite;
                        World.Step(0.03f);
                    }
                },
                warmUp: 2000
            ) / 1000;
    }
}
