using uiext;

/// <summary>A heart or a bomb of the tap game. Times are unscaled seconds since the start.</summary>
public class ItemInfo
{
    public int id;
    public float bornTime;

    /// <summary>0 while it is untapped.</summary>
    public float clcikTime;
    public bool isBoom;
    public required GameObject clickObj;

    /// <summary>The effect that shows it while it waits, once that is loaded.</summary>
    public GameObject? eObj;

    /// <summary>The effect of its burst, once that is loaded.</summary>
    public GameObject? eObj2;
    public required ClickListener listener;

    public bool IsTapped => clcikTime != 0;

    /// <summary>Shows the effect that fits its state.</summary>
    public void ShowEffect()
    {
        eObj?.SetActive(!IsTapped);
        eObj2?.SetActive(IsTapped);
    }
}
