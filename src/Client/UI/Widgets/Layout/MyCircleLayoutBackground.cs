/// <summary>Shows the backdrop that fits the number of buttons of a <see cref="MyCircleLayoutGroup"/>.</summary>
[LuaVisible("MyCircleLayoutBackground"), Authored]
public sealed class MyCircleLayoutBackground : Component
{
    /// <summary>Whether <see cref="RaycastTarget"/> holds for the images below a backdrop too, not only for the backdrop's own.</summary>
    public bool useRaycastTarget;
    public bool RaycastTarget;
    public bool useColor;
    public Color color;

    /// <summary>Entry k is the backdrop for k buttons; entry 0 is never shown or hidden.</summary>
    public GameObject?[] btnbgs = [];

    public void ResetBtnBg(int btnCount)
    {
        for (int i = 1; i < btnbgs.Length; i++)
            btnbgs[i]?.SetActive(i == btnCount);
    }

    protected override void OnStart()
    {
        foreach (var backdrop in btnbgs)
        {
            if (backdrop == null)
                continue;
            backdrop.GetComponent<Image>()?.RaycastTarget = RaycastTarget;
            foreach (var image in backdrop.GetComponentsInChildren<Image>())
            {
                if (useRaycastTarget)
                    image.RaycastTarget = RaycastTarget;
                if (useColor)
                    image.Color = color;
            }
        }
    }
}
