/*
 * Plays flying reward icons and gain banners together and takes four pictures of them. Play puts
 * both message boxes on one host, starts the effects through their static methods, then waits and
 * captures in turn.
 */
using System.Collections;
using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class Rewards : ClientScene
{
    public override string Name => "rewards";
    public override string Shows => "flying reward icons and gain banners";
    public override float SettleTime => 4;

    protected override IEnumerator Play()
    {
        var host = GameObject.NewElement("Rewards", UGUIUtil.AddCommonRoot());
        host.AddComponent<MessageBox3>();
        host.AddComponent<MessageBox4>();
        // Two frames pass between adding the components and the first static calls on them.
        yield return null;
        yield return null;
        // The target is given in the host's own units and turned into a world position.
        var goal = host.Transform.TransformPoint(new Vector3(480, 270, 0));
        string[] icons = ["coins", "wine", "book", "ingot"];
        for (int i = 0; i < icons.Length; i++)
        {
            MessageBox3.ShowItemMove("quality" + (i + 1), icons[i], goal, 10 * (i + 1), -100, -240, 0.15f);
            MessageBox3.ShowItemMoveGrid("quality" + (i + 1), icons[i], goal, 1, 0.4f, -480 + 80 * i, 120);
        }
        MessageBox4.ShowItemPop("金元宝 +1", 120, 1, "ingot", "quality4");
        MessageBox4.ShowItemPop("玉石 +60", 120, 2, "1000005", "quality2");
        for (int i = 1; i <= 4; i++)
        {
            yield return Wait.Seconds(0.35f);
            // The caption adds up the waits, 0.35 to 1.40 s; it is not measured.
            yield return Take($"after {i * 0.35f:0.00} s");
        }
        ShowFilm(2);
    }
}
