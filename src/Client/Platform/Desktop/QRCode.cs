/// <summary>
/// Reads a QR code from the camera, or from a picture that the player picks, announces the text with "LOAD_QRCODE_OK" and disables itself.
/// The same object must carry the raw image and the ratio fitter.
/// </summary>
[Authored, LuaVisible("QRCode")]
public partial class QRCode : Component
{
    const float SCAN_INTERVAL = 3;
    const int FRAMES_FOR_A_CAMERA = 300;

    public static ScreenOrientation screenOrientationKind = ScreenOrientation.LandscapeLeft;

    public RawImage rawImage;
    public AspectRatioFitter fit;
    public Button cameraBtn;
    public Button photoBtn;

    /// <summary>The camera; null except during a scan.</summary>
    WebCamera? webCamTextrue;
    TaskHandle? opening;
    float interval;

    /// <summary>Starts the camera.</summary>
    public void InitData()
    {
        opening?.Stop();
        opening = StartTask(DeviceInit());
    }

    public IEnumerator DeviceInit()
    {
        if (!LuaUtil.TakeCameraPermissions())
        {
            Log.Warning("没有权限，请重新获取权限！");
            yield break;
        }
        CloseCamera();
        rawImage.GameObject.SetActive(true);
        for (int frame = 0; frame < FRAMES_FOR_A_CAMERA && WebCamera.List.Count == 0; frame++)
            yield return null;
        if (WebCamera.List.Count == 0)
        {
            Log.Warning("请检查当前是否有外部可用设备!");
            yield break;
        }
        webCamTextrue = WebCamera.Open(0, 600, 600, 15);
        interval = 0;
        Enabled = true; // finding a code disables the component
    }

    /// <summary>Shows the camera's picture and scans it at intervals. Runs every frame.</summary>
    public void Update()
    {
        if (webCamTextrue == null)
            return;
        // the picture becomes another texture with the first frame; a desktop's camera is neither turned nor mirrored
        rawImage.Texture = webCamTextrue.Picture;
        fit.Ratio = webCamTextrue.Width / (float)webCamTextrue.Height;
        rawImage.Transform.LocalScale = Vector3.One;
        rawImage.Transform.LocalRotation = Quaternion.Identity;
        interval += Time.Delta;
        if (interval < SCAN_INTERVAL)
            return;
        interval = 0;
        ScanQRCode();
    }

    /// <summary>Tries once to read a code in the camera's current picture.</summary>
    public void ScanQRCode()
    {
        if (webCamTextrue != null && Decode(webCamTextrue.Picture) is { } text)
            Announce(text);
    }

    /// <summary>Asks the host for a picture, which arrives with the event "OPEN_PHOTO_BACK".</summary>
    public void OpenPhoto()
    {
        StopScanning();
        rawImage.GameObject.SetActive(true);
        LuaUtil.GetPhotoOpenPhoto();
    }

    public void OpenPhotoBack(Texture? texture)
    {
        StopScanning();
        rawImage.GameObject.SetActive(true);
        rawImage.Texture = texture;
        if (texture == null)
            Log.Info("图片格式错误");
        else if (texture is not Texture2D { Readable: true } && !GameWindow.IsOpen)
            Log.Error("数据获取错误:Color32[]!");
        else if (Decode(texture) is { } text)
            Announce(text);
        else
            Log.Info("识别失败");
    }

    /// <summary>Takes the picture from the system's file dialog.</summary>
    public void LoadLocalImage() =>
        PicturePicker.Choose(path =>
        {
            if (this != null)
                StartTask(Load(path));
        });

    [LuaHidden]
    public IEnumerator Load(string path)
    {
        var file = Http.Get(FileUtilNew.FileAddress(path), ownAddress: true);
        yield return file;
        if (file.Error == null)
            OpenPhotoBack(file.Result!.Picture);
    }

    /// <summary>Returns a copy of the texture whose pixels can be read.</summary>
    public static Texture2D TextureToTexture2D(Texture texture)
    {
        var before = RenderTexture.Active;
        var target = RenderTexture.GetTemporary(texture.Width, texture.Height, 32);
        ScreenEffects.Blit(texture, target);
        RenderTexture.Active = target;
        var copy = new Texture2D(texture.Width, texture.Height);
        copy.ReadScreen(new Rect(0, 0, texture.Width, texture.Height));
        copy.Apply();
        RenderTexture.Active = before;
        RenderTexture.Release(target);
        return copy;
    }

    protected override void OnStart()
    {
        fit = GetComponent<AspectRatioFitter>()!;
        fit.Mode = AspectMode.None;
        rawImage = GetComponent<RawImage>()!;
        cameraBtn.OnClick.AddListener(InitData);
        photoBtn.OnClick.AddListener(OpenPhoto);
        Messenger.AddListener<Texture?>(UIEventType.OPEN_PHOTO_BACK, OpenPhotoBack);
    }

    protected override void OnUpdate() => Update();

    /// <summary>Closes the camera: a hidden panel must not film the player.</summary>
    protected override void OnDisabled() => StopScanning();

    protected override void OnDestroyed()
    {
        StopScanning();
        Messenger.RemoveListener<Texture?>(UIEventType.OPEN_PHOTO_BACK, OpenPhotoBack);
    }

    static string? Decode(Texture texture)
    {
        var picture = texture is Texture2D { Readable: true } readable ? readable : TextureToTexture2D(texture);
        byte[] data = picture.GetPixels(0, 0, picture.Width, picture.Height);
        if (picture != texture)
            Destroy(picture);
        return QrCode.Read(data, texture.Width, texture.Height);
    }

    void Announce(string text)
    {
        Enabled = false;
        StopScanning();
        Messenger.Broadcast(UIEventType.LOAD_QRCODE_OK, text);
    }

    void StopScanning()
    {
        opening?.Stop();
        CloseCamera();
    }

    void CloseCamera()
    {
        if (webCamTextrue == null)
            return;
        rawImage.Texture = null;
        webCamTextrue.Dispose();
        webCamTextrue = null;
    }
}
