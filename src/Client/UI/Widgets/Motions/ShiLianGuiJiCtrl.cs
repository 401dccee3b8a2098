/// <summary>The effect markers along a trial track, which scripts switch on and off. All start hidden.</summary>
[LuaVisible("ShiLianGuiJiCtrl"), Authored]
public class ShiLianGuiJiCtrl : Component
{
    public GameObject?[] effectPoints = new GameObject?[10];

    /// <summary>Shows or hides a marker. An index outside the markers throws.</summary>
    public void ShowEffectByIndex(int index, bool show) => effectPoints[index]?.SetActive(show);

    protected override void OnCreated()
    {
        foreach (var point in effectPoints)
            point?.SetActive(false);
    }
}
