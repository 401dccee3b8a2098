/// <summary>
/// Tweens the orthographic size of the object's camera, which is half the height that the camera sees.
/// Nothing here uses it; kept for templates, which can name it.
/// </summary>
public partial class MTweenOrthoSize : MTweenValue<float>
{
    Camera? cachedCamera;

    public MTweenOrthoSize() => from = to = 1;

    public override float value
    {
        get => View?.OrthographicSize ?? 0;
        set
        {
            if (View is { } view)
                view.OrthographicSize = value;
        }
    }

    public static MTweenOrthoSize Begin(GameObject go, float duration, float to) => Begin<MTweenOrthoSize>(go, duration, to);

    protected override void OnUpdate(float factor, bool isFinished) => value = float.Lerp(from, to, factor);

    Camera? View => cachedCamera ??= GetComponent<Camera>();
}
