/*
 * Lays out one still page of text samples on a sheet of paper, using the helpers of Panel. A
 * running y measures how far the ladder of font sizes reaches, and the rows of tags and effects
 * hang below it. The paragraph in its own box is placed by fixed numbers instead and does not
 * follow y.
 */
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class Texts : GalleryScene
{
    public override string Name => "text";
    public override string Shows => "text at 12 to 36 units in Chinese and Latin, with outline, shadow and colours";

    public override void Build()
    {
        var root = Open();
        var paper = Box(root, "Paper", 20, 20, 1098, 600, Paper).Transform;
        float y = 14;
        // Each row is 1.4 times its font size high, plus a gap of 4. Size 12 takes 20.8 units, so
        // size 14 starts at 34.8; after size 36, y is 284.
        foreach (int size in (int[])[12, 14, 16, 18, 20, 24, 30, 36])
        {
            Label(paper, $"{size}", 20, y, 40, size * 1.4f, 14, Red);
            Label(paper, "天下大势，分久必合 Quick fox jumps 0123456789", 60, y, 1000, size * 1.4f, size);
            y += size * 1.4f + 4;
        }
        // The bare < in 1<2 and the unknown colour nix show what happens to text that only looks
        // like a tag.
        Label(
            paper,
            "<color=#A82B21>赤壁</color>之战 <size=30>大</size><size=16>小</size> <b>粗体 Bold</b> <i>斜体 Italic</i> 1<2 <color=nix>坏</color>",
            20,
            y,
            1000,
            40,
            22
        );
        var rim = Label(paper, "描边 Outline", 20, y + 42, 250, 40, 28, Paper).GameObject.AddComponent<Outline>();
        rim.EffectColor = Ink;
        rim.EffectDistance = new(2, -2);
        var shadow = Label(paper, "阴影 Shadow", 280, y + 42, 250, 40, 28, Red).GameObject.AddComponent<Shadow>();
        shadow.EffectColor = new(0, 0, 0, 0.4f);
        shadow.EffectDistance = new(2, -2);
        var turned = Label(paper, "转 Turned", 560, y + 50, 150, 30, 22);
        turned.Transform.LocalEulerAngles = new(0, 0, 10);
        Label(paper, "缩放 Scaled", 720, y + 50, 150, 30, 22).Transform.LocalScale = new(1.5f, 1.5f, 1);

        var story = Box(paper, "Story", 760, 14, 318, 190, Shade).Transform;
        // The label keeps a margin inside the 318 by 190 box: 12 on each side leaves 294, and 10
        // above and below leaves 170.
        Label(
            story,
            "话说天下大势，分久必合，合久必分。周末七国分争，并入于秦；及秦灭之后，楚、汉分争，又并入于汉。\nEmpires wax and wane; states cleave asunder and coalesce.",
            12,
            10,
            294,
            170,
            17,
            alignment: TextAlignment.UpperLeft
        );
    }
}
