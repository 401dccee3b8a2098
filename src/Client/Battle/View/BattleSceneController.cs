using kq.evt;

/// <summary>
/// The part of the hero battle that belongs to its map: it darkens and flashes the field, owns the loot that lies on it, and pauses the
/// battle while the window is out of focus. Main thread only.
/// </summary>
public partial class BattleSceneController : Component
{
    const string OPACITY = "_Transparency";
    const string GREYNESS = "_LuminosityAmount";

    /// <summary>
    /// The render queue of the dark and the flashing layer: right after the scenery and the grey units, before all that stays bright.
    /// </summary>
    const int LAYER_QUEUE = 2001;
    const float DARK = 0.6f;
    const float FADE_STEP = 0.02f; // opacity per frame
    const float WHITE_FLASH = 0.6f;
    const float BLACK_FLASH = 0.5f;
    const float TAP_REACH = 1000;

    /// <summary>The controller of the map that is loaded.</summary>
    public static BattleSceneController? instance;

    /// <summary>The backdrop, which can turn grey.</summary>
    [Authored]
    public List<Renderer?>? BgItems;

    /// <summary>The layer that darkens the field.</summary>
    [Authored]
    public Renderer? hei;

    /// <summary>The layer that flashes.</summary>
    [Authored]
    public Renderer? shan;

    /// <summary>
    /// The shared materials that the controller changes, each with a copy of its first state: the materials may outlast the map.
    /// </summary>
    readonly List<(Material Shared, Material AtStart)> materials = [];

    TaskHandle? grayFade;

    public DropItemController? dropItemController { get; private set; }
    public bool isHei { get; private set; }

    /// <summary>The opacity of the dark layer during a fade; <see cref="tof"/> is the opacity at the fade's end.</summary>
    public float gray_f { get; private set; }
    public float tof { get; private set; }

    Material? Darkness => hei != null ? hei.SharedMaterial : null;
    Material? Flash => shan != null ? shan.SharedMaterial : null;

    // loot

    /// <param name="startPos">The start position in world space.</param>
    /// <param name="endPos">The position that the loot flies to when it is collected, in the space of "BloodRoot".</param>
    /// <param name="type">What the loot does after landing: see <see cref="DropItem3D.type"/>.</param>
    public void DropOutItem(
        string modelName,
        string atlas,
        string iconName,
        Vector3 startPos,
        Vector3 endPos,
        int type,
        int num,
        float delay,
        bool hasChat
    )
    {
        if (dropItemController?.Create(modelName, atlas, iconName, type, num, delay, hasChat) is not { } item)
            return;
        item.SetEndPos(endPos);
        item.DropOut(startPos);
    }

    public void CollectAllItem() => dropItemController?.CollectAllItem();

    public void RecoverAllItem() => dropItemController?.RecoverAllItem();

    // grey, dark and flash

    /// <summary>Takes the colours out of the backdrop, or gives them back.</summary>
    public void toGray(bool isTure)
    {
        if (BgItems is not { Count: > 0 })
        {
            LoggerHelper.Debug("scene bg item null");
            return;
        }
        foreach (var item in BgItems)
            item?.SharedMaterial?.SetFloat(GREYNESS, isTure ? 1 : 0);
    }

    /// <summary>Fades the darkness in or out, always over its whole range.</summary>
    public void openGray(bool isTure)
    {
        if (ShowDarkness() is not { } darkness)
            return;
        gray_f = isTure ? 0 : DARK;
        tof = isTure ? DARK : 0;
        Paint(darkness, Color.Black, gray_f);
        darkness.RenderQueue = LAYER_QUEUE;
        StopTask(grayFade);
        grayFade = StartTask(BeginGray(darkness, isTure));
    }

    /// <summary>True whitens the field after a moment; false ends every fade and flash, and clears both layers.</summary>
    public void ForceToGray(bool isTure)
    {
        if (ShowDarkness() is not { } darkness)
            return;
        isHei = isTure;
        gray_f = isTure ? 1 : 0;
        darkness.RenderQueue = LAYER_QUEUE;
        if (isTure)
        {
            StartTask(TweenHei(darkness));
            return;
        }
        StopAllTasks();
        Paint(darkness, Color.Black, 0);
        Flash?.SetFloat(OPACITY, 0);
    }

    /// <summary>Flashes <paramref name="c"/> times, and leaves the field dark.</summary>
    public void openShan(int c) => StartTask(beginShan(c));

    public IEnumerator beginShan(int c)
    {
        if (Flash is not { } flash || ShowDarkness() is not { } darkness)
            yield break;
        darkness.SetFloat(OPACITY, 0);
        flash.RenderQueue = LAYER_QUEUE;
        Paint(flash, Color.Black, BLACK_FLASH);
        for (; c > 0; c--)
        {
            Paint(flash, Color.White, WHITE_FLASH);
            yield return Wait.Seconds(0.1f);
            Paint(flash, Color.Black, BLACK_FLASH);
            yield return Wait.Seconds(0.3f);
            Paint(flash, Color.White, WHITE_FLASH);
            yield return Wait.Seconds(0.1f);
        }
        flash.SetFloat(OPACITY, 0);
        Paint(darkness, Color.Black, DARK);
    }

    internal static void Reset()
    {
        DestroyImmediate(instance);
        CloseDebug();
    }

    protected override void OnStart()
    {
        instance = this;
        dropItemController = new DropItemController();
        foreach (var renderer in (Renderer?[])[hei, shan, .. BgItems ?? []])
            if (renderer?.SharedMaterial is { } shared)
                materials.Add((shared, shared.Clone()));
        Messenger.Broadcast(UIEventType.SET_ONBACKRUN_STATUS, true);
    }

    protected override void OnUpdate() => CollectItem();

    protected override void OnAppFocus(bool focused)
    {
        Messenger.Broadcast(focused ? BattleEventType.BATTLE_CONTINUE : BattleEventType.BATTLE_PAUSE);
        LuaManager.Instance?.CallFunVoid(focused ? "CombatSceneHandle.continueBattle" : "CombatSceneHandle.pauseBattle");
    }

    protected override void OnDestroyed()
    {
        EffectUtil.CamRootResetOffsetZero();
        CloseDebug();
        dropItemController?.Dispose();
        dropItemController = null;
        foreach (var (shared, atStart) in materials)
            shared.CopyFrom(atStart);
        Messenger.Broadcast(UIEventType.SET_ONBACKRUN_STATUS, false);
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    static void Paint(Material? layer, Color color, float opacity)
    {
        layer?.Color = color;
        layer?.SetFloat(OPACITY, opacity);
    }

    /// <summary>Collects the loot under each touch; the held left mouse button counts as a touch.</summary>
    static void CollectItem()
    {
        if (Input.TouchCount == 0 || CameraCtrl.main is not { } camera)
            return;
        for (int i = 0; i < Input.TouchCount; i++)
            if (Physics.Raycast(camera.ScreenToRay(Input.Touches[i].Position), out var hit, TAP_REACH, 1 << Layers.DropItem))
                hit.Transform?.Parent?.Parent?.GameObject.GetComponent<DropItem3D>()?.FlyOut();
    }

    /// <summary>Activates the dark layer and returns its material; null on a map without one.</summary>
    Material? ShowDarkness()
    {
        if (hei != null)
            hei.GameObject.SetActive(true);
        return Darkness;
    }

    IEnumerator BeginGray(Material darkness, bool darker)
    {
        while (darker ? gray_f < tof : gray_f > tof)
        {
            yield return null;
            gray_f += darker ? FADE_STEP : -FADE_STEP;
            darkness.SetFloat(OPACITY, gray_f);
        }
    }

    IEnumerator TweenHei(Material darkness)
    {
        yield return Wait.Seconds(0.4f);
        Paint(Flash, Color.White, WHITE_FLASH);
        yield return Wait.Seconds(0.1f);
        darkness.Color = Color.Black;
    }
}
