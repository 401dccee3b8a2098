/// <summary>
/// A fan menu: places the active buttons among its children on an arc that starts at the bottom and climbs both sides, left to right,
/// and animates them in whenever the set of active buttons changes.
/// </summary>
[LuaVisible("MyCircleLayoutGroup"), Authored]
public sealed class MyCircleLayoutGroup : Component
{
    [LuaVisible("MyCircleLayoutGroup.ActType")]
    public enum ActType
    {
        LeftToRight = 1,
        RightToLeft = 2,
    }

    [LuaVisible("MyCircleLayoutGroup.ActType2")]
    public enum ActType2
    {
        UpDown = 1,
        Down = 2,
    }

    /// <summary>
    /// The minimum spacing, as a fraction of the radius. A smaller spacing puts thousands of points on the arc, and a tiny one exhausts the
    /// memory.
    /// </summary>
    const float LeastSpacingPerRadius = 0.001f;

    public float radius = 150;

    /// <summary>The chord between neighbouring buttons.</summary>
    public float spacing = 80;
    public float yScale = 1.1f;

    /// <summary>The vertical shift of all points but the bottom one.</summary>
    public float yOffset;

    /// <summary>Extra outward distance of each pair of points, for an odd number of buttons.</summary>
    public List<float> xOffsets = [];

    /// <summary>Extra outward distance of each pair of points, for an even number of buttons.</summary>
    public List<float> xOffsets2 = [];

    /// <summary>Whether the buttons fly out from (0, <see cref="oriLocalY"/>).</summary>
    public bool act1 = true;
    public ActType act1_type = ActType.LeftToRight;
    public float oriLocalY;
    public float tweenTime = 0.5f;
    public float delayTime = 0.05f;
    public float startScale = 0.1f;
    public float endScale = 1;

    /// <summary>Whether the buttons bob and fade in where they stand; counts only while <see cref="act1"/> is off.</summary>
    public bool act2 = true;
    public ActType act2_type = ActType.LeftToRight;

    /// <summary>A setting without effect, kept because templates and scripts set it.</summary>
    public ActType2 act2_type2 = ActType2.UpDown;

    /// <summary>Alpha while a button waits for its turn.</summary>
    public float act2_initTransparent = 0.01f;

    /// <summary>Alpha at the start of a button's fade.</summary>
    public float act2_initactiveTransparent = 0.1f;
    public float act2_offsetY = 5;
    public float act2_tweenTime = 0.5f;
    public float act2_delayTime = 0.2f;
    public float act2_startScale = 1;
    public float act2_endScale = 1;

    public MyCircleLayoutBackground? btnbg;

    /// <summary>A setting without effect, kept because templates and scripts set it.</summary>
    public bool isSort;

    /// <summary>Points for an odd number of buttons: the bottom, then pairs of left and right going up.</summary>
    readonly List<Vector2> posArr1 = [];

    /// <summary>Points for an even number: pairs only.</summary>
    readonly List<Vector2> posArr2 = [];

    /// <summary>The settings at the last call of <see cref="sort"/>, to notice a change.</summary>
    (float Radius, float Spacing, float YScale)? lastShape;

    readonly List<FanButton> buttons = [];
    readonly List<FanButton> activeButtons = [];

    /// <summary>The number of children when the buttons were last looked for.</summary>
    int knownChildren;

    /// <summary>
    /// The buttons that were active at the last layout, also those for which there was no point. Copies that a script makes share one name.
    /// </summary>
    readonly List<Button> lastActives = [];

    /// <summary>Lays the buttons out; runs every frame. Forced, it computes the points anew even when the settings look the same.</summary>
    public void sort(bool force)
    {
        bool changed = lastShape != (radius, spacing, yScale);
        lastShape = (radius, spacing, yScale);
        bool possible = radius > 0 && spacing > LeastSpacingPerRadius * radius && spacing <= 2 * radius;
        if (possible && (force || changed))
            CalculatePoints();
        else if (changed)
            LoggerHelper.Error($"circle layout '{Name}': no arc has radius {radius} and spacing {spacing}");
        if (Transform.ChildCount > 0)
            LayoutSort();
    }

    public void Resort() => sort(true);

    /// <summary>Makes the next frame lay the buttons out again, with their animation.</summary>
    public void ClearLastStatus() => lastActives.Clear();

    /// <summary>Hides the buttons when the menu opens, if they are going to fade in.</summary>
    public void OnActiveChange(bool active)
    {
        if (act1 || !act2 || !active)
            return;
        FindAllObject();
        foreach (var graphic in buttons.SelectMany(button => button.Graphics))
            graphic.Color = graphic.Color.WithAlpha(act2_initTransparent);
    }

    public List<Button> GetActiveButtons()
    {
        FindActiveButtons();
        return activeButtons.ConvertAll(button => button.Control);
    }

    /// <summary>Looks for the buttons and their images and texts, unless all that were found before still exist and none has come.</summary>
    public void FindAllObject()
    {
        if (buttons.Count == 0 || knownChildren != Transform.ChildCount || buttons.Exists(static button => button.Control == null))
        {
            knownChildren = Transform.ChildCount;
            buttons.Clear();
            for (int i = 0; i < Transform.ChildCount; i++)
                if (Transform.GetChild(i).GameObject.GetComponent<Button>() is { } control)
                    buttons.Add(new FanButton(control));
        }
        foreach (var button in buttons)
            if (HasNullInList(button.Graphics))
                button.FindGraphics();
    }

    public float GetXScale(int index) => xOffsets.ElementAtOrDefault(index);

    public float GetXScale2(int index) => xOffsets2.ElementAtOrDefault(index);

    /// <summary>True when an entry is missing or destroyed.</summary>
    public bool HasNullInList(IReadOnlyList<EngineObject?>? list)
    {
        for (int i = 0; i < list?.Count; i++)
            if (list[i] == null)
                return true;
        return false;
    }

    public void DoImageColor(Image? image, float delay, float duration, float waitingAlpha, float startingAlpha) =>
        FadeIn(image, delay, duration, waitingAlpha, startingAlpha);

    public void DoTextColor(Text? text, float delay, float duration, float waitingAlpha, float startingAlpha) =>
        FadeIn(text, delay, duration, waitingAlpha, startingAlpha);

    protected override void OnUpdate() => sort(false);

    void CalculatePoints()
    {
        float step = 2 * MathF.Asin(spacing / 2 / radius);
        posArr1.Clear();
        posArr2.Clear();
        posArr1.Add(new(0, -radius));
        for (int k = 1; k * step < MathF.PI; k++)
            AddPair(posArr1, k * step, k * step, GetXScale(k - 1));
        for (int k = 1; (k - 0.5f) * step < MathF.PI; k++)
            AddPair(posArr2, (k - 0.5f) * step, k * step, GetXScale2(k - 1));
    }

    /// <param name="angle">The pair's angle in radians, from straight down.</param>
    /// <param name="farEdge">The angle at which the pair's slot ends: it decides between the lower and the upper half.</param>
    void AddPair(List<Vector2> points, float angle, float farEdge, float outward)
    {
        int half = Math.Sign(farEdge - MathF.PI / 2);
        float x = half == 0 ? radius : radius * MathF.Abs(MathF.Sin(angle)) + outward;
        float y = yOffset + half * yScale * radius * MathF.Abs(MathF.Cos(angle));
        points.Add(new(-x, y));
        points.Add(new(x, y));
    }

    void FindActiveButtons()
    {
        FindAllObject();
        activeButtons.Clear();
        foreach (var button in buttons)
            if (button.Control.GameObject.ActiveSelf)
                activeButtons.Add(button);
    }

    bool ActivesHaveChanged()
    {
        foreach (var button in activeButtons)
            if (!lastActives.Contains(button.Control))
                return true;
        return activeButtons.Count != lastActives.Count;
    }

    void LayoutSort()
    {
        FindActiveButtons();
        if (!ActivesHaveChanged())
            return;
        if (btnbg != null)
            btnbg.ResetBtnBg(activeButtons.Count);
        if (!act1 && !act2)
            return;
        var points = PointsLeftToRight(activeButtons.Count);
        for (int i = 0; i < points.Length; i++)
        {
            int turn = (act1 ? act1_type : act2_type) == ActType.RightToLeft ? points.Length - 1 - i : i;
            var place = activeButtons[i].Control.Transform;
            Tween.KillAll(place); // a delayed move of the last layout would end at the old point
            if (act1)
                FlyOut(place, new(points[i], 0), turn * delayTime);
            else
                Bob(activeButtons[i], new(points[i], 0), turn * act2_delayTime);
        }
        lastActives.Clear();
        lastActives.AddRange(activeButtons.Select(button => button.Control));
    }

    Vector2[] PointsLeftToRight(int count) => [.. (count % 2 == 1 ? posArr1 : posArr2).Take(count).OrderBy(point => point.X)];

    void FlyOut(Transform place, Vector3 point, float delay)
    {
        place.LocalPosition = new(0, oriLocalY, 0);
        place.LocalScale = new(startScale, startScale, 1);
        Tween.MoveLocal(place, point, tweenTime).Delay(delay);
        Tween.Scale(place, new Vector3(endScale, endScale, 1), tweenTime).Delay(delay);
    }

    void Bob(FanButton button, Vector3 point, float delay)
    {
        var place = button.Control.Transform;
        place.LocalPosition = point;
        place.LocalScale = new(act2_startScale, act2_startScale, 1);
        Tween
            .MoveLocal(place, point + new Vector3(0, act2_offsetY, 0), act2_tweenTime / 2)
            .Delay(delay)
            .OnComplete(() => Tween.MoveLocal(place, point, act2_tweenTime / 2));
        Tween.Scale(place, new Vector3(act2_endScale, act2_endScale, 1), act2_tweenTime).Delay(delay);
        foreach (var graphic in button.Graphics)
            FadeIn(graphic, delay, act2_tweenTime, act2_initTransparent, act2_initactiveTransparent);
    }

    static void FadeIn(Graphic? graphic, float delay, float duration, float waitingAlpha, float startingAlpha)
    {
        if (graphic == null)
            return;
        Tween.KillAll(graphic);
        graphic.Color = graphic.Color.WithAlpha(waitingAlpha);
        Tween.Value(() => startingAlpha, alpha => graphic.Color = graphic.Color.WithAlpha(alpha), 1, duration).Delay(delay).Owner(graphic);
    }

    /// <summary>A button with the images and texts that fade with it.</summary>
    sealed class FanButton
    {
        public readonly Button Control;
        public readonly List<Graphic> Graphics = [];

        public FanButton(Button control)
        {
            Control = control;
            FindGraphics();
        }

        /// <summary>Collects the button's own graphics, also while the button is hidden, and those of its active descendants.</summary>
        public void FindGraphics()
        {
            Graphics.Clear();
            var found = Control.GetComponents<Graphic>().Union(Control.GetComponentsInChildren<Graphic>());
            Graphics.AddRange(found.Where(graphic => graphic is Image or Text));
        }
    }
}
