using uiext;

/// <summary>A heart or a bomb of the tap game. Times are unscaled seconds since the start.</summary>
public class ItemInfo
{
    public int id;
    public float bornTime;

    /// <summary>The time of the tap; 0 while the item is untapped.</summary>
    public float clcikTime;
    public bool isBoom;
    public required GameObject clickObj;

    /// <summary>The effect that shows the waiting item; null until it is loaded.</summary>
    public GameObject? eObj;

    /// <summary>The effect of the item's burst; null until it is loaded.</summary>
    public GameObject? eObj2;
    public required ClickListener listener;

    public bool IsTapped => clcikTime != 0;

    /// <summary>Sets whether taps on the item reach it, or what lies below it.</summary>
    public void TakesTaps(bool yes) => clickObj.GetOrAdd<CanvasGroup>().BlocksRaycasts = yes;

    /// <summary>Shows the effect that fits the item's state.</summary>
    public void ShowEffect()
    {
        eObj?.SetActive(!IsTapped);
        eObj2?.SetActive(IsTapped);
    }
}
