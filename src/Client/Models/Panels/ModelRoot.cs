using kq.res;
using kq.ui.ext;

namespace kq.ui.component;

/// <summary>The slot of one model picture: a place for models, with lights of its own and a camera that draws it into a texture.</summary>
[LuaVisible("ModelRoot")]
public sealed class ModelRoot : Component
{
    const string MATERIAL_BUNDLE = "mat/ui_model.vaskel";
    const int ANTIALIAS = 2;

    [Authored]
    public Camera? camera;
    public RenderTexture? renderTexture;

    [Authored]
    public int width = 512;

    [Authored]
    public int height = 512;

    /// <summary>The texture's depth buffer; 0 is none.</summary>
    [Authored]
    public int depth = 1;

    /// <summary>The parent of the models.</summary>
    [Authored]
    public Transform? cont;

    /// <summary>The raw image's object.</summary>
    public GameObject? form;

    /// <summary>The light for ordinary models, then that for physically based ones.</summary>
    [Authored]
    public GameObject?[]? lightArr;
    public RawImage? rawImage;

    public bool isPbrModel
    {
        get;
        set
        {
            field = value;
            if (lightArr is not [var ordinary, var physical, ..])
                return;
            ordinary?.SetActive(!value);
            physical?.SetActive(value);
        }
    }

    internal ModelImage? Owner { get; set; }

    /// <summary>Whether the image was to be seen in the last frame.</summary>
    bool isSeen;

    /// <summary>Whether a script had switched the camera off when the image was hidden.</summary>
    bool isHeld;

    /// <summary>The element's size in the last frame, in whole units.</summary>
    (int Width, int Height) elementSize;

    /// <summary>Whether the texture has the element's size, and not one that a script has chosen.</summary>
    bool fitsElement;

    /// <summary>The frame in which the texture was made.</summary>
    int madeIn;

    /// <summary>Lets the image show what the camera sees, transparent around the models.</summary>
    public void SetTexture(RawImage rawImage)
    {
        removeRenderTexture();
        this.rawImage = rawImage;
        form = rawImage.GameObject;
        renderTexture = new RenderTexture(width, height, depth, ANTIALIAS) { Wrap = TextureWrap.Clamp };
        if (camera != null)
        {
            camera.Target = renderTexture;
            camera.Depth = 0;
            camera.Background = new Color(0, 0, 0, 0);
            camera.Enabled = true;
        }
        rawImage.Texture = renderTexture;
        rawImage.Material = LoadMaterial()?.Clone(); // a copy, since each picture has a brightness of its own
        rawImage.Enabled = true;
        isSeen = true;
        madeIn = Time.FrameCount;
        elementSize = SizeOf(rawImage);
        fitsElement = elementSize == (width, height);
    }

    /// <summary>The size of the picture that fits an element: a pixel for each unit.</summary>
    internal static (int Width, int Height) SizeOf(RawImage element)
    {
        var size = element.GameObject.Rect!.Size;
        return (Math.Max(1, (int)size.X), Math.Max(1, (int)size.Y));
    }

    /// <summary>
    /// Releases the texture and switches camera and image off: without a texture the camera would draw on the screen, and the image be
    /// white.
    /// </summary>
    public void removeRenderTexture()
    {
        if (renderTexture is null)
            return;
        if (camera != null)
        {
            camera.Enabled = false;
            camera.Target = null;
        }
        if (rawImage != null && ReferenceEquals(rawImage.Texture, renderTexture))
        {
            rawImage.Enabled = false;
            rawImage.Texture = null;
        }
        RenderTexture.Release(renderTexture);
        renderTexture = null;
    }

    protected override void OnCreated() => GameObject.GetOrAdd<LightRoom>();

    /// <summary>
    /// Ends the slot when its owner is gone: an image whose element was never shown does not hear of its own destruction.
    /// </summary>
    protected override void OnUpdate()
    {
        if (!Alive(Owner))
            Owner?.End();
    }

    protected override void OnLateUpdate()
    {
        if (renderTexture is null || rawImage == null)
            return;
        DrawOnlyWhatIsSeen(rawImage.GameObject.ActiveInHierarchy);
        var size = SizeOf(rawImage);
        // while an element grows or shrinks its picture is stretched: each size of a texture is memory of its own
        if (isSeen && size == elementSize)
            Fit(size);
        elementSize = size;
    }

    /// <summary>Fits a picture that has not been drawn yet to what the layout makes of its element in the same frame.</summary>
    internal void OnElementResized()
    {
        if (Time.FrameCount == madeIn && rawImage != null)
            Fit(elementSize = SizeOf(rawImage));
    }

    protected override void OnDestroyed() => removeRenderTexture();

    /// <summary>Switches the camera only when something changes, since scripts may hold the picture by switching it off.</summary>
    void DrawOnlyWhatIsSeen(bool seen)
    {
        if (seen == isSeen)
            return;
        isSeen = seen;
        if (!seen)
            isHeld = camera is { Enabled: false };
        if (!isHeld) // whoever has switched the camera off switches it on again, perhaps in this very frame
            camera?.Enabled = seen;
    }

    void Fit((int Width, int Height) size)
    {
        if (!fitsElement || size == (width, height))
            return;
        (width, height) = size;
        renderTexture?.Resize(width, height);
        Owner?.FrameFlat();
    }

    static Material? LoadMaterial() =>
        AssetLoader2.Instance is { } assets && assets.CheckInUI(MATERIAL_BUNDLE)
            ? assets.loadUIObject(MATERIAL_BUNDLE, "ui_model", typeof(Material)) as Material
            : null;
}
