/// <summary>The fade of the interface's own camera, around full-screen windows. A loading screen is never faded.</summary>
public partial class UICamera : CameraEffectBase_SG
{
    public static UICamera? Instance { get; private set; }

    /// <summary>Covers the interface in so many seconds.</summary>
    public static void showEffect_Alpha0(float tm)
    {
        if (Instance != null && !IsLoading)
            Instance.ToAlphaEffect(1, tm);
    }

    /// <summary>Uncovers the interface in so many seconds.</summary>
    public static void showEffect_Alpha1(float tm)
    {
        if (Instance == null)
            return;
        if (!IsLoading)
            Instance.ToAlphaEffect(2, tm);
        Instance.CancelInvoke();
        Instance.Invoke(nameof(StopEffect), tm);
    }

    [Callable]
    public void StopEffect() => run = false;

    [Callable]
    public void OnRestart() => run = false;

    protected override void OnStart()
    {
        base.OnStart();
        Instance = this;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (ReferenceEquals(Instance, this))
            Instance = null;
    }

    static bool IsLoading => Messenger.RequireValue(UIEventType.EXIST_LOADING_PANEL) is true;
}
