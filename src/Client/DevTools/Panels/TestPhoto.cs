using System.Text;

/// <summary>A panel for trying the device's three photo requests, and for showing a photo that has arrived.</summary>
[Authored]
public class TestPhoto : Component
{
    /// <summary>
    /// The button that asks for a photo of the camera. <see cref="btn1"/> asks for one that is also saved, <see cref="btn2"/> for the
    /// picker.
    /// </summary>
    public Button? btn;
    public Button? btn1;
    public Button? btn2;
    public RawImage? img;

    /// <summary>The photo that <see cref="photoOk"/> loaded last.</summary>
    public Texture2D? texture;

    /// <summary>Posts a form and blocks for up to ten minutes. Returns the reply, or "" after any failure.</summary>
    public static string PostWebRequest(string url, string form, Encoding encoding) => Http.Post(url, encoding.GetBytes(form));

    [Callable]
    public void open_photo_callBack(string name) => WWWUtil.GetUrlTexture(AddressOf(name), (_, picture) => Show(picture));

    [Callable]
    public void photoOk(string name) => StartTask(Load(name));

    protected override void OnStart()
    {
        btn?.OnClick.AddListener(LuaUtil.GetPhotoAndCamera);
        btn1?.OnClick.AddListener(LuaUtil.GetPhotoAndFolder);
        btn2?.OnClick.AddListener(LuaUtil.GetPhotoOpenPhoto);
    }

    /// <summary>Returns a photo's address. The name comes from outside, so it may only name a file of the photo folder.</summary>
    static string AddressOf(string name) => FileUtilNew.FileAddress(Folders.Persistent + "/headIcon/" + Folders.CleanName(name));

    IEnumerator Load(string name)
    {
        var photo = Http.Get(AddressOf(name), ownAddress: true);
        yield return photo;
        if (photo.Error != null || photo.Result!.Picture == null)
            LoggerHelper.Error($"The photo {name} cannot be shown: {photo.Error ?? "the answer is no picture"}", false);
        else
            Show(texture = photo.Result!.Picture);
    }

    void Show(Texture2D? picture)
    {
        if (img == null || picture == null)
            return;
        img.Texture = picture;
        img.SetNativeSize();
        img.GameObject.SetActive(true);
    }
}
