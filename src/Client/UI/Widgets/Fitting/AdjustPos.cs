/// <summary>Records the size and position that an element has at its start, and never moves the element.</summary>
[Authored]
public class AdjustPos : OrientationWatcher
{
    public Vector2 cursize;
    public Vector3 curpos;

    /// <summary>Records <see cref="fixpos"/> in place of the element's position.</summary>
    public bool useFixpos;
    public Vector3 fixpos;

    // templates fill the following fields, which have no effect
    public Vector2 deathvalue = new(-30, 0);
    public List<adjustChild> childs = [];
    public Texture? guiTexture;

    public void ResetArea() { }

    protected override bool NeedsRect => true;

    protected override void OnOrientation() => ResetArea();

    protected override void OnStart()
    {
        cursize = GameObject.Rect!.SizeDelta;
        curpos = useFixpos ? fixpos : Transform.LocalPosition;
        base.OnStart();
    }
}
