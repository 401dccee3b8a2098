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
            Owner?.DestroyModelImage();
    }

    protected override void OnDestroyed() => removeRenderTexture();

    static Material? LoadMaterial() =>
        AssetLoader2.Instance is { } assets && assets.CheckInUI(MATERIAL_BUNDLE)
            ? assets.loadUIObject(MATERIAL_BUNDLE, "ui_model", typeof(Material)) as Material
            : null;
}
