/// <summary>Short texts that float up over the interface: at most two rows, the older one above.</summary>
[Authored]
[LuaVisible("LableTips2")]
public partial class LableTips2 : Component
{
    /// <summary>The row that is copied; carries a <see cref="TipsItem"/>.</summary>
    public GameObject mode;
    public Transform Root;

    /// <summary>The height at which a new row begins.</summary>
    public float starposy = 88;

    /// <summary>The rows that are shown, oldest first.</summary>
    readonly List<TipsItem> modelist2 = [];

    /// <summary>Shows the text as a new row. The lists are those of <see cref="LableTips"/>, and have no effect here.</summary>
    public void Show(string str, List<GameObject>? objs, List<string>? strs) => ShowTips(str);

    public void ShowTips(string str)
    {
        modelist2.RemoveAll(row => row == null);
        var row = CopyMode();
        modelist2.Add(row);
        if (modelist2.Count == 2)
            modelist2[0].ShowTips2(1);
        else if (modelist2.Count > 2)
            modelist2[0].OnFinished(null);
        row.ShowTips(str, _ => OnFaded(row), modelist2.Count);
    }

    /// <summary>Makes an empty row at the height where rows begin.</summary>
    [LuaHidden]
    public TipsItem CopyMode()
    {
        var copy = GameObject.Instantiate(mode, Root);
        copy.Transform.LocalPosition = new Vector3(0, starposy, 0);
        copy.Transform.LocalScale = Vector3.One;
        copy.SetActive(true);
        return copy.GetComponent<TipsItem>()!;
    }

    void OnFaded(TipsItem row)
    {
        modelist2.Remove(row);
        if (modelist2.Count == 2)
            modelist2[0].ShowTips2(1);
    }
}
