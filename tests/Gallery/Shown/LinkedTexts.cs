/*
 * Shows nine cards of rich text with inline icons, emoji, links, faulty markup, fading and fitted
 * bubbles. The local functions build on each other: Card makes the frame and an empty label, Rich
 * fills it and listens for clicks, and Bubble fits a Rich label to its words. Clicks are reported
 * in the line at the bottom, which is made first because the listeners write to it.
 */
using System.Collections;
using Engine;
using uiext;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class LinkedTexts : ClientScene
{
    const string Coin = "<quad img=resicon.1000002 size=30 />";

    public override string Name => "rich-text";
    public override string Shows => "texts with icons, emoji and links, which can be clicked";
    public override float SettleTime => 1.5f;

    protected override IEnumerator Play()
    {
        var sheet = Box(UGUIUtil.AddCommonRoot()!, "Sheet", 20, 20, 1098, 600, Paper).Transform;
        var clicked = Label(sheet, "click a link", 30, 550, 1000, 30, 20, Red);
        // A second way for links to report, besides onHrefClick: those broadcast as notices. The
        // different prefix shows which way a click took.
        Messenger.AddListener<string>(UIEventType.NOTICE_LINK, address => clicked.text = "announced: " + address);

        Rich(0, "icons", $"获得{Coin}300 与 <quad img=resicon.1000006 size=44 />120，<b>Gold</b> {Coin}{Coin}");
        Rich(1, "emoji", "好<quad img=emoji.e3 size=32 />气<quad img=emoji.nu2 size=32 />\n谢<quad img=emoji.xin2 size=32 />");
        Rich(2, "links, one over two lines", $"{Link("player_7", "林泽")}在黑石寨{Coin}夺得了{Link("item_1", "削铁如泥的青龙偃月宝刀")}！");
        Rich(3, "centred", $"{Link("a", "Sword")} dropped {Coin}\n<size=32>大{Link("b", "字")}</size>").Alignment =
            TextAlignment.MiddleCenter;
        // Malformed on purpose: a space in an unquoted address, a quad without an image and a link
        // that is never closed.
        Rich(4, "no proper markup", "<a href=a b>x</a> <quad a> <a href=c>open");

        var fading = Rich(5, "colour tags fade with the label", "一起<color=#b8402fff>淡出</color>的<color=#356357ff>文字</color>");
        // The colour tags carry an alpha of their own (ff), so this component is added for them to
        // fade with the label.
        fading.GameObject.AddComponent<RichTextAlphaUpdater>();
        Tween.Alpha(fading, 0.2f, 1).Loops(-1, true);

        // Made with Card, not Rich, so no onHrefClick listener is attached here.
        Card<LinkButton>(6, "a notice").text = $"维护详情请见{Link("http://127.0.0.1/notice", "官方公告")}。";
        Bubble(7, "as wide as its words", $"收到{Coin}");
        Bubble(8, "up to a greatest width", $"今夜三更，随我出关，直取{Link("c", "黑石寨")}{Coin}");
        // Everything is made in one go; without a yield the method would not be an iterator and
        // would not compile.
        yield break;

        T Card<T>(int number, string caption)
            where T : Text, new()
        {
            // Three cards to a row: number 7 goes to column 1, row 2, at x = 378, y = 394. The
            // caption sits 30 above the card, in the gap between rows.
            var card = Box(sheet, caption, 24 + number % 3 * 354, 50 + number / 3 * 172, 340, 126, Gold.WithAlpha(0.25f));
            Label(card.Transform, caption, 4, -30, 330, 28, 18);
            var label = Element(card.Transform, "Words", 14, 14, 312, 98).GameObject.AddComponent<T>();
            label.FontSize = 24;
            label.Color = Ink;
            return label;
        }

        TextWithIcon Rich(int number, string caption, string text)
        {
            var label = Card<TextWithIcon>(number, caption);
            label.hasUnderLine = true;
            label.text = text;
            label.onHrefClick.AddListener(name => clicked.text = "clicked: " + name);
            return label;
        }

        void Bubble(int number, string caption, string text)
        {
            var label = Rich(number, caption, text).GameObject;
            label.AddComponent<TextWrapLayoutElement>().maxWidth = 240;
            var fitter = label.AddComponent<ContentSizeFitter>();
            fitter.HorizontalFit = fitter.VerticalFit = FitMode.PreferredSize;
            // Forces the layout now, as the size read next would otherwise still be the 312 x 98
            // that Card gave.
            Canvas.UpdateAll();
            var size = label.Rect!.Size;
            // Starts 8 left of and 6 above the words, hence 16 and 12 more in size. As first
            // sibling it lies behind the text.
            Box(label.Transform.Parent!, "Bubble", 6, 8, size.X + 16, size.Y + 12, Paper).Transform.SetAsFirstSibling();
        }
    }

    /// <summary>
    /// The name goes into the tag without quotes, and it is what the click listener receives.
    /// </summary>
    static string Link(string name, string words) => $"<a href={name}><color=#b8402f>{words}</color></a>";
}
