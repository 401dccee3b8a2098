/// <summary>Draws the elbow lines of a tree from its element to others, out of copies of one piece.</summary>
[LuaVisible("UITouchLine"), Authored]
public class UITouchLine : Component
{
    /// <summary>The extra length of each piece of a line, so that the joints close.</summary>
    const float Overlap = 5;

    /// <summary>The thickness of the lines.</summary>
    public int minLen = 10;

    /// <summary>The template of a piece, whose pivot decides which way a vertical piece reaches from its position.</summary>
    public GameObject? lineItem;

    /// <summary>The parent of the pieces, which must hold nothing else.</summary>
    public GameObject? lineParent;
    public RectTransform?[]? targets;
    public bool[]? targetGray;

    /// <summary>
    /// The index of each target's line. Pieces are kept under their line's index; those of index 0 are made anew at each draw.
    /// </summary>
    public int[]? targetIndex;

    /// <summary>Whether lines go all the way to their targets instead of ending halfway.</summary>
    public bool touchTarget;

    /// <summary>Whether the lines are drawn in every frame, for whoever lays a tree out.</summary>
    public bool test;

    /// <summary>A setting without effect, kept because templates fill it.</summary>
    public bool hasGray;

    [Callable]
    public void Draw()
    {
        if (targets == null)
            return;
        VisibleAll();
        foreach (var target in targets)
            DrawLine(target, 0, false);
    }

    /// <summary>
    /// Draws a line to each target. Targets beyond the end of <paramref name="gray"/> are drawn normally, those beyond the end of
    /// <paramref name="index"/> under their own number.
    /// </summary>
    public void DrawWithDiffrentStatus(RectTransform?[]? targets, bool[]? gray, int[]? index)
    {
        if (targets is not { Length: > 0 })
            return;
        this.targets = targets;
        targetGray = gray;
        targetIndex = index;
        VisibleAll();
        for (int i = 0; i < targets.Length; i++)
            DrawLine(targets[i], i < index?.Length ? index[i] : i, i < gray?.Length && gray[i]);
    }

    public void DrawLine(RectTransform? target, int index, bool gray)
    {
        if (target == null || lineItem == null || lineParent == null || GameObjectUtil.getUiCamera() == null)
            return;
        var start = Transform.Position;
        var end = target.Position;
        var middle = (start + end) / 2;
        var way = Vector3.Abs(lineParent.Transform.InverseTransformPoint(end) - lineParent.Transform.InverseTransformPoint(start));
        var halfUpright = new Vector2(minLen, way.Y / 2 + Overlap);
        if (end.X == start.X)
        {
            Put(0, start, touchTarget ? new Vector2(minLen, way.Y + Overlap) : halfUpright);
            return;
        }
        Put(0, start with { Z = middle.Z }, halfUpright);
        Put(1, middle, new Vector2(way.X + Overlap, minLen));
        if (touchTarget)
            Put(2, middle with { X = end.X }, halfUpright);

        void Put(int number, Vector3 position, Vector2 size)
        {
            var piece = GetObject(index, number);
            piece.Transform.LocalScale = Vector3.One;
            piece.Transform.Position = position;
            piece.Rect!.SizeDelta = size;
            LuaUtil.SetGray(piece, gray);
        }
    }

    /// <summary>Hides all pieces.</summary>
    public void VisibleAll()
    {
        for (int i = 0; lineParent != null && i < lineParent.Transform.ChildCount; i++)
            lineParent.Transform.GetChild(i).GameObject.SetActive(false);
    }

    public void RemoveAll()
    {
        if (lineParent == null)
            return;
        for (int i = lineParent.Transform.ChildCount - 1; i >= 0; i--)
        {
            var piece = lineParent.Transform.GetChild(i).GameObject;
            piece.Name = "removed"; // the piece stays a child until the frame ends, and a draw before that must not take it
            GameObjectUtil.DisposeGameObject(piece);
        }
    }

    protected override void OnUpdate()
    {
        if (test)
            Draw();
    }

    GameObject GetObject(int targetIndex, int index)
    {
        string name = $"line_{targetIndex}_{index}";
        var kept = targetIndex != 0 ? lineParent!.Transform.Find(name)?.GameObject : null;
        var piece = kept ?? GameObject.Instantiate(lineItem!, lineParent!.Transform);
        piece.Name = name;
        piece.SetActive(true);
        return piece;
    }
}
