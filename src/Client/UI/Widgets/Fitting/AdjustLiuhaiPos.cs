/// <summary>Moves an element at the edge of the screen inwards while the notch is on its side.</summary>
[Authored]
public class AdjustLiuhaiPos : OrientationWatcher
{
    /// <summary>The shift of an element on the right; one on the left goes the other way.</summary>
    public Vector2 deathvalue = new(-58, 0);
    public EAdjustDir objdir = EAdjustDir.Left;

    // templates fill the following fields, which have no effect
    public bool isAdjust = true;
    public List<GameObject> childs = [];
    public Texture? guiTexture;

    /// <summary>The anchored position without a notch.</summary>
    Vector2 curpos;

    public void ResetArea()
    {
        bool isOnRight = objdir == EAdjustDir.Right;
        var notchOnItsSide = isOnRight ? ScreenOrientation.LandscapeRight : ScreenOrientation.LandscapeLeft;
        var shift = isOnRight ? deathvalue : -deathvalue;
        GameObject.Rect!.AnchoredPosition = GameConfig.isLiuHai && screenOrientationKind == notchOnItsSide ? curpos + shift : curpos;
    }

    protected override bool NeedsRect => true;

    protected override void OnOrientation() => ResetArea();

    protected override void OnStart()
    {
        curpos = GameObject.Rect!.AnchoredPosition;
        base.OnStart();
    }
}
