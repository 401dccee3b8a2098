/// <summary>One text of <see cref="MessageBox2"/>.</summary>
[Authored]
public partial class LableUIPop : Component
{
    public Text txt;

    /// <summary>Height between pops that are shown together.</summary>
    public int LineSpace = 35;

    public void Show(string str, GameObject target, Color c, int order)
    {
        Begin(str, target, c.WithAlpha(0.1f));
        float y = Transform.LocalPosition.Y - order * LineSpace;
        Transform.LocalPosition = Transform.LocalPosition with { Y = y };
        Steps(order)
            .Append(Tween.MoveLocalY(Transform, y + 150, 0.5f))
            .Join(Tween.Color(txt, c.WithAlpha(1), 0.5f))
            .Wait(0.5f)
            .Append(Tween.MoveLocalY(Transform, y + 210, 0.5f))
            .Join(Tween.Color(txt, c.WithAlpha(0.1f), 0.5f))
            .Call(showend);
    }

    /// <summary>Shows a text that rises to the height x, waits, and goes on to the height y.</summary>
    public void Show1(string str, GameObject target, Color c, int order, int x, int y)
    {
        Begin(str, target, c);
        int d = order * LineSpace;
        Transform.LocalPosition = Transform.Position - new Vector3(d, d, 0);
        Steps(order).Append(Tween.MoveLocalY(Transform, x, 0.5f)).Wait(0.5f).Append(Tween.MoveLocalY(Transform, y, 0.5f)).Call(showend);
    }

    /// <summary>Hides the pop, which frees it for the next text.</summary>
    public void showend() => GameObject.SetActive(false);

    public void ShowEnd() => Destroy(GameObject);

    void Begin(string str, GameObject target, Color c)
    {
        Tween.KillAll(this); // a pop that was hidden on its way still has its tweens
        GameObject.SetActive(true);
        Transform.Position = target.Transform.Position;
        txt.text = str;
        txt.Color = c;
    }

    TweenSequence Steps(int order)
    {
        var steps = Tween.Sequence();
        steps.Handle.Owner(this);
        return order > 0 ? steps.Wait(order * 0.2f) : steps;
    }
}
