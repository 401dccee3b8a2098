/*
 * Runs the UI motions at the same time and takes four pictures of them on their way. The upper row
 * of cards tweens alpha, width, height, scale and rotation and has a pulsing card; the lower row
 * moves one card for each easing method. Pop texts and the tap effect run beside them. The pulse
 * and the tap effect are started again before each picture.
 */
using System.Collections;
using System.Numerics;
using Engine;
using kq.config;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class Motions : ClientScene
{
    /// <summary>
    /// Longer than the waits between the four pictures together, so the tweens are caught before
    /// their end.
    /// </summary>
    const float Seconds = 1.5f;

    public override string Name => "motions";
    public override string Shows => "tweener components, a pulse, pop texts and the tap effect";
    public override float SettleTime => 5;

    protected override IEnumerator Play()
    {
        ConfigAsset.Instance.Open(FileUtilNew.GetPersisitPath() + "/data.db");
        // Sent first, with a wait after it, because the tap effect is looked up by name further
        // down and must exist by then.
        Messenger.Broadcast("PLAY_TOUCH_SCREEN_EVENT");
        yield return Wait.Seconds(0.3f);
        var panel = Box(UGUIUtil.AddCommonRoot()!, "Panel", 20, 20, 1098, 600, Paper);
        var gains = Element(panel.Transform, "Gains", 1030, 330, 0, 0).GameObject;
        gains.AddComponent<MessageBox2>();
        // Leaves the message box a frame to start before texts are sent to it.
        yield return null;

        MTweenAlpha.Begin(Card(panel, 0, "alpha").GameObject, Seconds, 0);
        MTweenWidth.Begin(Card(panel, 1, "width"), Seconds, 40);
        MTweenHeight.Begin(Card(panel, 2, "height"), Seconds, 40);
        MTweenScale.Begin(Card(panel, 3, "scale").GameObject, Seconds, new(0.4f));
        MTweenRotation.Begin(Card(panel, 4, "rotation").GameObject, Seconds, Rotations.Euler(0, 0, 90));
        var names = Enum.GetValues<MTweener.Method>();
        for (int i = 0; i < names.Length; i++)
        {
            var ball = Card(panel, i, names[i].ToString(), 230);
            // Each card moves 190 down in the same time, so the differences in height come from
            // the method alone.
            MTweenPosition.Begin(ball.GameObject, Seconds, new(ball.AnchoredPosition.X, ball.AnchoredPosition.Y - 190, 0)).method = names[
                i
            ];
        }
        // Child 0 is the face that Card makes; the caption belongs to the panel, not to the card.
        var pulsing = Card(panel, 5, "pulse").GetChild(0).GameObject.GetComponent<Image>()!;
        for (int i = 0; i < 3; i++)
            MessageBox2.ShowUIPop($"粮草 +{i + 1}00", gains, i != 1);
        var tap = GameObject.Find("UIEffect")!.Transform.Find("E_UI_dianji")!.GameObject;
        tap.Rect!.AnchoredPosition = new(470, -200);

        float start = Time.UnscaledNow;
        for (int i = 0; i < 4; i++)
        {
            UIAnimateManager.AddItem_res(pulsing);
            // Switching the object off and on makes its effect begin anew.
            tap.SetActive(false);
            tap.SetActive(true);
            for (int frames = 0; frames < 2; frames++)
                yield return null;
            yield return Take($"{Time.UnscaledNow - start:0.00} s");
            yield return Wait.Seconds(0.2f);
        }
        ShowFilm(2);
    }

    /// <summary>
    /// Returns the outer rectangle, which the tweens act on. Its pivot is in the middle, so it
    /// scales and turns around its centre, and the stretched face follows its width and height.
    /// </summary>
    static RectTransform Card(Graphic panel, int column, string name, float y = 30)
    {
        Label(panel.Transform, name, 30 + column * 160, y - 5, 120, 24, 16, Ink, TextAlignment.MiddleCenter);
        var card = Element(panel.Transform, name, 30 + column * 160, y + 25, 120, 100);
        card.Pivot = new(0.5f);
        var face = Box(card, "Face", 0, 0, 120, 100, Gold);
        face.Rect.Pivot = new(0.5f);
        face.Rect.Stretch();
        return card;
    }
}
