/// <summary>A single label that floats up and fades; texts that come meanwhile wait.</summary>
[Authored]
[LuaVisible("LableTips")]
public partial class LableTips : Component
{
    public Text txt;
    public MTweenAlpha mTween;

    /// <summary>The object that moves.</summary>
    public GameObject labelGo;
    public Image background;
    public RectTransform bgRectTf;

    /// <summary>Seconds before the label fades.</summary>
    public float time = 1;
    public float durposy = 88;
    public float starposy = 88;
    public float endposy = 180;

    /// <summary>The speed of rising, in units a second.</summary>
    public float speed = 200;

    /// <summary>Label objects in use, shared with the message box service.</summary>
    List<GameObject> lables = [];
    List<string> messages = [];
    string? curstr;
    bool upping;

    public void Show(string? str, List<GameObject> objs, List<string> strs)
    {
        lables = objs;
        StartTask(Rise(str), TaskLife.UntilDestroyed); // a rise that was broken off would hold up all later ones
    }

    /// <summary>Shows one of the waiting texts, which moves quickly to its final height.</summary>
    public void Show(string? str, Vector3 pos)
    {
        var label = (RectTransform)labelGo.Transform;
        label.AnchoredPosition = label.AnchoredPosition with { Y = 88 };
        txt.text = str ?? "";
        foreach (var used in lables)
            used.SetActive(true);
        Tween.MoveY(label, TargetHeight(), 0.2f).Unscaled().Ease(Ease.OutQuad).OnComplete(OnMoveEnd);
    }

    public void AddList(List<string> strs) => messages = strs;

    /// <summary>Moves the label out of sight and makes it opaque for its next use.</summary>
    internal void Rest()
    {
        ((RectTransform)labelGo.Transform).AnchoredPosition3D = new Vector3(0, -418, 0);
        mTween.alpha = 1;
    }

    IEnumerator Rise(string? str)
    {
        while (upping)
            yield return null;
        upping = true;
        txt.text = str ?? "";
        Lift();
        while (labelGo.Transform.LocalPosition.Y < endposy)
        {
            yield return null;
            starposy += Time.Delta * speed;
            Lift();
        }
        starposy = durposy;
        OnAlpha();
    }

    void Lift() => labelGo.Transform.LocalPosition = labelGo.Transform.LocalPosition with { Y = starposy };

    void OnAlpha()
    {
        time = TipsItem.TakeShowTime(time);
        mTween.from = 1;
        mTween.to = 0;
        mTween.delay = time;
        mTween.duration = 1;
        mTween.ResetToBeginning();
        mTween.SetFinished(OnFinished, null);
        mTween.PlayForward();
    }

    void OnFinished(object? obj)
    {
        if (lables.Count > 0)
            lables.RemoveAt(0);
        Rest();
        upping = false;
    }

    void OnMoveEnd()
    {
        OnAlpha();
        if (curstr != null)
        {
            messages.Remove(curstr);
            MessageBox.removeLableTips(curstr);
        }
        if (messages.Count <= 1)
            return;
        curstr = messages[^1];
        Show(curstr, default);
    }

    /// <summary>Returns the height that the label moves to, which depends on the number of labels in use.</summary>
    float TargetHeight()
    {
        if (lables.Count == 1)
            return Screen.Height - Screen.Height / 4;
        float scale = Transform.LocalScale.Y;
        float room = scale * bgRectTf.Size.Y - 20 * scale;
        return UGUIUtil.getScreenHeight() / 2 - (lables.Count == 2 ? 1 : 2) * room;
    }
}
