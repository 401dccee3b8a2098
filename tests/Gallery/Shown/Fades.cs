/*
 * Steps through screen fades, a window-closing effect and a blurred capture, taking a picture at
 * each stage. Play runs as a coroutine, and its waits are tuned to the effects, so changing a
 * fade's length means changing the waits too. The film is shown last, when all six pictures have
 * been taken.
 */
using System.Collections;
using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class Fades : ClientScene
{
    public override string Name => "fades";
    public override string Shows => "fades over the interface and over a scene, and a blurred capture";
    /// <summary>
    /// The fixed waits in Play add up to 5.45 s; the rest is room for frames and the blur.
    /// </summary>
    public override float SettleTime => 9;

    protected override IEnumerator Play()
    {
        // Three rows of four houses: number 5 is gold and stands at x = -3, z = 6.
        for (int i = 0; i < 12; i++)
            Clay.House(i % 2 == 0 ? Panel.Red : Panel.Gold, new(-9 + i % 4 * 6, 0, i / 4 * 6));
        yield return null;
        CameraCtrl.Instance!.SetCameraLookAt(0, 9, -14, 0, 0, 4);
        var panel = Panel.Box(UGUIUtil.AddCommonRoot()!, "Panel", 40, 40, 360, 200, Panel.Paper);
        Panel.Label(panel.Transform, "界面 Interface", 0, 0, 360, 200, 32, Panel.Red, TextAlignment.MiddleCenter);
        panel.GameObject.Layer = Layers.IndexOf("UI");
        yield return null;
        yield return Take("before");

        EffectUtil.StartFadeIn();
        yield return Wait.Seconds(1.75f);
        yield return Take("to black, 1.75 s of 2");
        // Brings the total to 2.15 s, just past the 2 s fade, so the next picture shows full
        // cover.
        yield return Wait.Seconds(0.4f);
        yield return Take("covered");
        EffectUtil.StartFadeOut();
        yield return Wait.Seconds(1);
        yield return Take("back, half way");
        yield return Wait.Seconds(1.1f);

        UICamera.showEffect_Alpha1(1);
        yield return Wait.Seconds(0.5f);
        yield return Take("a window has closed, half way");
        yield return Wait.Seconds(0.7f);

        // The capture hands over its texture through a callback, so the coroutine waits until the
        // variable is set before using it.
        RenderTexture? blurred = null;
        ScreenEffects.CaptureBlurred(CameraCtrl.main!, new Material(Shader.Find("Camera/Blur")), 2, 2, t => blurred = t);
        yield return Wait.Until(() => blurred != null);
        var backdrop = Panel.Element(UGUIUtil.AddCommonRoot()!, "Backdrop", 0, 0, 1138, 640).GameObject.AddComponent<RawImage>();
        backdrop.Texture = blurred;
        // First among its siblings, so it is drawn behind them.
        backdrop.Transform.SetAsFirstSibling();
        yield return null;
        yield return Take("the scene blurred, as a backdrop");
        ShowFilm(3);
    }
}
