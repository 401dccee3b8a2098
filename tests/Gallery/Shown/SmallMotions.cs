/*
 * Runs eight small motion components side by side and takes four pictures of them. Play makes the
 * sheet, then one card per motion, sets each component's fields and starts it. Coin and Card place
 * their elements by cell number on the sheet held in the field, so it must be made first. After
 * the set-up the coroutine alternates waiting and capturing.
 */
using System.Collections;
using Engine;
using uiext;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class SmallMotions : ClientScene
{
    Transform sheet = null!;

    public override string Name => "small-motions";
    public override string Shows => "orbit, float, dip, drift, frames of children, a counting slider, and a label that follows";
    public override float SettleTime => 4;

    protected override IEnumerator Play()
    {
        sheet = Box(UGUIUtil.AddCommonRoot()!, "Sheet", 20, 20, 1098, 600, Paper).Transform;
        var orbit = Coin(0, "orbit").AddComponent<RoundAction>();
        orbit._radius_length = 50;
        orbit._radius_lengthX = 80;
        // The flag is set after the two radii, so the motion starts with its final measures.
        orbit.isStart = true;
        var floating = Coin(1, "float").AddComponent<MoveObjectScript>();
        floating.lengh = 50;
        floating.isStart = true;
        Coin(2, "dip").AddComponent<UIMoveY>().Delta = 60;
        var drift = Coin(3, "drift").AddComponent<MoveUpDown>();
        drift.border = 20;
        drift.DoMove();

        var row = Card(4, "children in turn");
        // Top and height change by the same 36, so the four steps share a base line at 186 while
        // they grow from 36 to 144.
        for (int i = 0; i < 4; i++)
            Box(row, "Step", 20 + i * 54, 150 - i * 36, 46, 36 + i * 36, Red);
        // Added once the four steps are there, as it works on the row's children.
        row.GameObject.AddComponent<UIFrameChild>();

        var bar = Box(Card(5, "count"), "Bar", 20, 90, 208, 32, Ink);
        var slider = bar.GameObject.AddComponent<Slider>();
        var fill = Box(bar.Transform, "Fill", 0, 0, 0, 0, Gold).Rect;
        // The fill is made without a size, since stretching and then the slider decide its extent.
        fill.Stretch();
        slider.FillRect = fill;
        bar.GameObject.AddComponent<SliderAnimation>().StartAnimation(slider, 0, 1, 0.1f);

        var follower = Coin(6, "follows the orbit").AddComponent<UIFollow>();
        follower.target = orbit.Transform;
        // The offset is the distance between the cards: cell 6 lies two columns (2 * 266 = 532)
        // right of cell 0 and one row (280) below it. The coin so repeats the orbit within its own
        // card; a change to the grid in Card must be made here too.
        follower.offset = new(532, -280, 0);

        var picture = Element(Card(7, "fade"), "Picture", 20, 20, 208, 170).GameObject.AddComponent<RawImage>();
        picture.Color = Red;
        var fade = picture.GameObject.AddComponent<dougouTexture>();
        fade.image = picture;
        fade.effect = new GameObject("Sparks").AddComponent<ParticleSystem>();
        // With a rate of 0 the particle system emits no steady stream of its own.
        fade.effect.Rate = 0;
        fade.tm = 1.4f;
        fade.DOFade();
        // Comes after the cards are filled, so that the whole tree below the sheet is covered.
        Layers.SetTree(sheet.GameObject, Layers.UI);

        float start = Time.Now;
        for (int i = 0; i < 4; i++)
        {
            yield return Wait.Seconds(0.3f);
            // The caption shows measured time, which includes what the captures themselves take.
            yield return Take($"{Time.Now - start:0.00} s");
        }
        ShowFilm(2);
    }

    /// <summary>
    /// Four columns: number 6 gives x = 26 + 2 * 266 = 558 and y = 70 + 280 = 350. The caption goes
    /// on the sheet above the box, so it is not among the box's children.
    /// </summary>
    Transform Card(int number, string caption)
    {
        float x = 26 + number % 4 * 266;
        float y = 70 + number / 4 * 280;
        Label(sheet, caption, x + 4, y - 42, 260, 40, 28);
        return Box(sheet, caption, x, y, 248, 210, Gold.WithAlpha(0.25f)).Transform;
    }

    GameObject Coin(int number, string caption)
    {
        var coin = GameObject.NewElement("Coin", Card(number, caption));
        coin.Rect!.SizeDelta = new(64);
        LuaUtil.SetImage(coin.AddComponent<Image>(), "resicon", "1000002");
        return coin;
    }
}
