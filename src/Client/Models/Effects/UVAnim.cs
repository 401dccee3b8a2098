/// <summary>Scrolls a texture of its renderer, without end or in runs with pauses between them.</summary>
[Authored]
public partial class UVAnim : Component
{
    /// <summary>The texture's property, without the underscore.</summary>
    public string TexName = "MainTex";
    public float SpeedX;
    public float SpeedY;

    /// <summary>The duration of one run of scrolling, in seconds.</summary>
    public float Duration;

    /// <summary>The duration of a pause in seconds; 0 or less scrolls without pauses.</summary>
    public float Interval;

    /// <summary>Above 0, a pause lasts up to this much longer; below 0, any time up to <see cref="Interval"/>.</summary>
    public float RandomRange;

    /// <summary>
    /// The renderer; null when it has no such texture. The material is not cached, because the pool takes it away when the model is given
    /// back.
    /// </summary>
    Renderer? renderer;
    string texName = "";
    bool isStart;
    Vector2 tempUV;
    Vector2 orgUV;
    float curTime;
    float curInterval;
    float ranInterval = 1;

    public void AddUVOffset(float dx, float dy) => SetUVOffset(tempUV.X + dx, tempUV.Y + dy);

    public void SetUVOffset(float x, float y)
    {
        tempUV = new Vector2(x, y);
        renderer?.Material?.SetTextureOffset(texName, tempUV);
    }

    protected override void OnStart()
    {
        texName = "_" + TexName;
        if (GetComponent<Renderer>() is not { Material: { } material } found || material.GetTexture(texName) == null)
            return;
        renderer = found;
        tempUV = orgUV = material.GetTextureOffset(texName);
        ranInterval = Interval;
        isStart = SpeedX != 0 || SpeedY != 0;
    }

    protected override void OnUpdate()
    {
        if (!isStart)
            return;
        if (Interval > 0 && curTime >= Duration)
        {
            Rest();
            return;
        }
        curTime += Time.Delta;
        AddUVOffset(SpeedX * Time.Delta, SpeedY * Time.Delta);
    }

    void Rest()
    {
        if (curInterval == 0)
            SetUVOffset(orgUV.X + Duration * SpeedX, orgUV.Y + Duration * SpeedY);
        curInterval += Time.Delta;
        if (curInterval <= ranInterval)
            return;
        if (RandomRange > 0)
            ranInterval = Interval + Random.Shared.NextSingle() * RandomRange;
        else if (RandomRange < 0)
            ranInterval = Random.Shared.NextSingle() * Interval;
        curTime = 0;
        curInterval = 0;
    }
}
