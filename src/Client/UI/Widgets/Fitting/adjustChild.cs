/// <summary>An element below an <see cref="AdjustPos"/>, with its size or position as recorded at the first read.</summary>
[Authored]
public class adjustChild
{
    public adjusetype type = adjusetype.Stretch;
    public RectTransform root;
    public bool firstget = true;
    public Vector2 _curpos;

    /// <summary>The size of a centred or stretched element, the position of any other.</summary>
    public Vector2 curpos
    {
        get
        {
            if (firstget)
                curpos = type is adjusetype.Center or adjusetype.Stretch ? root.SizeDelta : root.LocalPosition.AsVector2();
            return _curpos;
        }
        set
        {
            firstget = false;
            _curpos = value;
        }
    }
}
