using kq.res;

/// <summary>The frosted glass behind a dialog: one blurred and tinted picture of the scene, which can then stop drawing.</summary>
[Authored]
public class GlassTexture : Component
{
    const int LightTint = 1;
    const int DarkTint = 2;

    /// <summary>The backdrop's canvas, which the window stack orders just below the dialog.</summary>
    public Canvas? cas;

    /// <summary>The backdrop; its material reads the capture.</summary>
    public Graphic? texture;
    public RectTransform? rect;

    /// <summary>The blur material, with the passes 0 to 4.</summary>
    public Material? blurMat;
    public float BlurSize = 2;

    /// <summary>The capture's width is the screen's, shifted right by so many bits. The next field does the same for the height.</summary>
    public int iRTWidthDownSample;
    public int iRTHeightDownSample;

    /// <summary>The name under which shaders find the capture. Without one there is only the tint.</summary>
    public string? sTextureNameByShader;
    public Color color1 = new(0.2169811f, 0.2169811f, 0.2169811f);
    public Color color2 = new(0.47058f, 0.47058f, 0.47058f);
    public Color useColor = Color.Clear;

    /// <summary>The backdrop's copy of its material: glass dialogs above each other have their own pictures and tints.</summary>
    Material? ownMaterial;

    /// <summary>The camera that was captured last.</summary>
    public Camera? mainCamera { get; private set; }

    /// <summary>The last capture.</summary>
    public RenderTexture? screenShotRT { get; private set; }

    /// <summary>Returns the screen's width in the units of a "UIRoot" without a parent; 0 when there is none.</summary>
    public static int getScreenWidth() => RootUnits(Screen.Width);

    public static int getScreenHeight() => RootUnits(Screen.Height);

    /// <summary>Captures the scene that the scripts say is shown.</summary>
    /// <param name="bgColor">The tint: 2 is dark, 1 is light; any other value keeps the last tint.</param>
    public void EnableAirDistortion(int bgColor)
    {
        useColor = bgColor switch
        {
            DarkTint => color1,
            LightTint => color2,
            _ => useColor,
        };
        if (texture != null)
            texture.Enabled = false;
        if (ShownScene.AskScripts() is not { } scene)
            return;
        if (!ChooseCamera(scene))
            return;
        if (rect != null)
            rect.SizeDelta = new Vector2(UGUIUtil.getScreenWidth(), UGUIUtil.getScreenHeight());
        bool captures = OrderCapture();
        if (scene.View == SceneKind.MainCity && scene.Camera != null)
        {
            StartTask(CoverAtEndOfFrame());
            return;
        }
        if (captures)
        {
            DrawBelow(mainCamera!);
            mainCamera!.RenderNow();
        }
        Cover();
    }

    /// <summary>
    /// Draws the cameras whose picture this one draws over, as that of the interface does: the window need not hold the last frame any more.
    /// </summary>
    static void DrawBelow(Camera camera)
    {
        if (camera.Clear == ClearMode.Color)
            return;
        foreach (var below in Camera.All.TakeWhile(other => other != camera).Where(other => other.Target == null).ToArray())
            below.RenderNow();
    }

    /// <summary>Shows the backdrop in its tint.</summary>
    [Callable]
    public void Clean()
    {
        Assets.UnloadUnused();
        if (texture == null)
            return;
        texture.Enabled = true;
        if (OwnMaterial() is { } material)
            material.Color = useColor;
        else
            texture.Color = useColor;
    }

    [Callable]
    public void OnDestry()
    {
        Clean();
        Keep(null);
    }

    protected override void OnDestroyed()
    {
        Keep(null);
        Destroy(ownMaterial);
    }

    /// <summary>Chooses the scene's camera, else that of the last capture, else the interface's. Returns whether there is one.</summary>
    bool ChooseCamera(ShownScene scene)
    {
        if (scene.Camera is { } chosen)
            mainCamera = CheckCamera(chosen);
        if (mainCamera == null && UICamera.Instance != null)
            mainCamera = CheckCamera(UICamera.Instance.GetComponent<Camera>());
        return mainCamera != null;
    }

    /// <summary>
    /// Returns the camera, after switching on a scene that an earlier dialog has switched off: the scene must draw once more.
    /// </summary>
    static Camera? CheckCamera(Camera? camera)
    {
        if (camera is { CullingMask: 0 })
            Messenger.Broadcast(UIEventType.SHOW_CUR_SCEEN);
        return camera;
    }

    /// <summary>
    /// Requests a capture for the next time the camera draws. Returns false when the template has no texture name or blur material.
    /// </summary>
    bool OrderCapture()
    {
        if (string.IsNullOrEmpty(sTextureNameByShader) || blurMat == null)
            return false;
        AssetLoader2.Instance?.replaceMaterial(blurMat);
        blurMat.SetFloat("_BlurSize", BlurSize);
        ScreenEffects.CaptureBlurred(mainCamera!, blurMat, iRTWidthDownSample, iRTHeightDownSample, OnCaptured);
        return true;
    }

    void OnCaptured(RenderTexture picture)
    {
        if (this == null)
        {
            RenderTexture.Release(picture);
            return;
        }
        picture.Name = "screenShotRenderTexture";
        Keep(picture);
        Shader.SetGlobalTexture(sTextureNameByShader!, picture);
        OwnMaterial()?.SetTexture(sTextureNameByShader!, picture);
    }

    void Keep(RenderTexture? picture)
    {
        RenderTexture.Release(screenShotRT);
        screenShotRT = picture;
    }

    /// <summary>
    /// Shows the backdrop and hides the scene at the end of the frame. When the dialog closes within the frame, this task ends with the
    /// backdrop and the scene goes on drawing.
    /// </summary>
    IEnumerator CoverAtEndOfFrame()
    {
        yield return Wait.EndOfFrame;
        Cover();
    }

    void Cover()
    {
        Clean();
        Messenger.Broadcast(UIEventType.HIDE_CUR_SCEEN);
    }

    Material? OwnMaterial()
    {
        if (ownMaterial == null && texture != null && texture.Material != null)
            texture.Material = ownMaterial = texture.Material.Clone();
        return ownMaterial;
    }

    static int RootUnits(int pixels) =>
        GameObject.Find("/UIRoot")?.Rect is { } root ? (int)MathF.Ceiling(root.Size.Y * pixels / Screen.Height) : 0;
}
