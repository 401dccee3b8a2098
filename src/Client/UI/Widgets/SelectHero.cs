namespace uiext;

/// <summary>The parts of a panel that chooses heroes, as its template names them. It does nothing by itself.</summary>
[Authored]
public sealed class SelectHero : Component
{
    public Toggle[] toggles = [];
    public ListView? listView;
    public Button? enterBtn;
    public Button? backBtn;

    /// <summary>The parent of the places where the chosen heroes stand.</summary>
    public Transform? posParent;
    public GameObject[] posObjs = [];
    public Image? testImage;

    /// <summary>The template of a number in <see cref="numGroup"/>.</summary>
    public GameObject? numPrefab;
    public Transform? numGroup;
    public Text? powerText;
}
