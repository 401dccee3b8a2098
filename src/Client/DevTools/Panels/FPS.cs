namespace kq.view;

/// <summary>Writes frame rate, latest slow frame and memory into the label beside it, from "open.fps.tips" to "close.fps.tips".</summary>
public class FPS : Component
{
    const float SlowFrame = 0.05f;

    /// <summary>The quality line of the label. The text is fixed: the engine has one level of quality, with four lights.</summary>
    const string qlv = "qlv:0 light :4";

    /// <summary>Seconds over which the rate is averaged.</summary>
    [Authored]
    public float updateInterval = 0.5f;

    Text? guiText;

    /// <summary>The sum of the rates of this interval's frames.</summary>
    float accum;
    int frames;
    float timeleft;

    /// <summary>How long the latest slow frame took.</summary>
    float maxTm;
    string memInfo = "";

    /// <summary>The memory of the process in bytes, including what the script library and the graphics driver hold.</summary>
    public static long AppMemoryUsage => Environment.WorkingSet;

    /// <summary>The scripts' memory in megabytes.</summary>
    public static double luaMen => (LuaManager.Instance?.CallFunR1<double>("UIController.GetLuaMem") ?? 0) / 1024;

    public static float ConvertBytesToMegabytes(long bytes) => bytes / 1024f / 1024f;

    // not in OnStart, which comes only after the first frame with the empty label has been drawn
    protected override void OnCreated()
    {
        guiText = GetComponent<Text>();
        timeleft = updateInterval;
        Close();
        Messenger.AddListener(UILayerEvent.OPEN_FPS_TIPS, Open);
        Messenger.AddListener(UILayerEvent.CLOSE_FPS_TIPS, Close);
    }

    protected override void OnLateUpdate()
    {
        // while the game's clock stands, a frame has no rate
        if (Time.Delta <= 0)
            return;
        timeleft -= Time.Delta;
        accum += Time.Scale / Time.Delta;
        frames++;
        if (Time.Delta > SlowFrame)
            maxTm = Time.Delta;
        if (timeleft > 0)
            return;
        Show(accum / frames);
        accum = 0;
        frames = 0;
        timeleft = updateInterval;
    }

    protected override void OnDestroyed()
    {
        Messenger.RemoveListener(UILayerEvent.OPEN_FPS_TIPS, Open);
        Messenger.RemoveListener(UILayerEvent.CLOSE_FPS_TIPS, Close);
    }

    void Open()
    {
        GameObject.SetActive(true);
        if (GameObject.ActiveInHierarchy)
            StartTask(WatchMemory());
    }

    void Close() => GameObject.SetActive(false);

    void Show(float rate)
    {
        if (guiText == null)
            return;
        guiText.text = $"{rate:F2} FPS/{maxTm:F3}\n memory:{memInfo}\n{qlv}";
        // the colour follows the rounded rate that is shown: the average of a steady 30 may come out just below 30
        guiText.Color = MathF.Round(rate, 2) switch
        {
            < 10 => Color.Red,
            < 30 => Color.Yellow,
            _ => Color.Green,
        };
    }

    /// <summary>Updates the memory text once a second, until the label is hidden.</summary>
    IEnumerator WatchMemory()
    {
        while (true)
        {
            yield return Wait.Seconds(1);
            memInfo = $"{ConvertBytesToMegabytes(AppMemoryUsage):F1}M\n lua :{luaMen:F1}M";
        }
    }
}
