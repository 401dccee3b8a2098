/// <summary>The planar shadows of a scene: where they point, how dark they are and how high the ground lies.</summary>
public partial class RenderSetting : Component
{
    static RenderSetting? live;
    static bool allowShadow = true;

    public static RenderSetting? instance => live != null ? live : null;

    /// <summary>The light that shadows follow. Without one they fall to the left and away, as seen along this object.</summary>
    [Authored]
    public Light? mainLight { get; set; }

    [Authored]
    public Color shadowColor { get; set; } = new(0, 0, 0, 0.3f);

    /// <summary>Height of the ground.</summary>
    [Authored]
    public float pos
    {
        get;
        set
        {
            field = value;
            Shader.SetGlobalFloat("_H", value);
        }
    }

    /// <summary>Allows or forbids shadows. Cinematics switch them off.</summary>
    public static void SetShadow(bool bShow)
    {
        allowShadow = bShow;
        LightMaps.Shadows = bShow && instance != null;
    }

    public void updateShadow()
    {
        var way =
            mainLight != null
                ? new Vector4(mainLight.Transform.Forward, 0)
                : Vector4.Normalize(new(Vector3.Transform(new(-0.5f, -1, 1), Rotations.Euler(0, Transform.LocalEulerAngles.Y, 0)), 0));
        Shader.SetGlobalVector("_ShadowDir", way);
        Shader.SetGlobalColor("_ShadowColor", shadowColor);
        Shader.SetGlobalFloat("_H", pos);
        SetShadow(allowShadow);
    }

    protected override void OnCreated() => live = this;

    protected override void OnStart()
    {
        live = this;
        updateShadow();
    }

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(live, this))
            LightMaps.Shadows = false;
    }
}
