/*
 * Loads the panel's prefab asynchronously, fills a copy with one text row per file and hangs it
 * under the common UI root; the close button destroys that copy.
 */
using kq.res;

/// <summary>The panel that lists the files of a download with their sizes, a row each.</summary>
[Authored]
public partial class ShowUseTipsPomelt : Component
{
    public Button close;
    public Transform root;

    /// <summary>The template row that is copied for each file.</summary>
    public Text go;

    public static void Open(List<VerData> list) =>
        AssetLoader2.Instance?.LoadUIAsync(
            "prefab/commondialog/showusetipspomelt.vaskel",
            "ShowUseTipsPomelt",
            typeof(GameObject),
            (template, _) =>
            {
                if (template is not GameObject panel || panel == null)
                    return;
                var copy = GameObject.Instantiate(panel);
                copy.GetComponent<ShowUseTipsPomelt>()!.showinfo(list);
                copy.Transform.SetParent(UGUIUtil.AddCommonRoot()?.Parent, false);
            }
        );

    /// <summary>
    /// Rows are only added, none removed, so a second call on the same panel would append to the
    /// first list.
    /// </summary>
    public void showinfo(List<VerData> list)
    {
        foreach (var data in list)
        {
            var row = GameObject.Instantiate(go.GameObject, root, true);
            row.GetComponent<Text>()!.text = data.name + " <color=#ff0000>" + coverM(data.len) + "</color>";
        }
    }

    [Callable]
    public void Close() => Destroy(GameObject);

    protected override void OnStart() => close.OnClick.AddListener(Close);

    /// <summary>
    /// Turns a byte count into text: 3145728 gives 3072 KB and so "3.00 M", while exactly 1048576
    /// stays "1024.00KB" because the comparison is strict.
    /// </summary>
    public static string coverM(int len)
    {
        float kb = len / 1024f;
        return kb > 1024 ? $"{kb / 1024:F2} M" : $"{kb:F2}KB";
    }
}
