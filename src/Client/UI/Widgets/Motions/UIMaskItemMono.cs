/// <summary>A row of a list, named "item" and its number, that shows its content only near the list's window.</summary>
[Authored]
public class UIMaskItemMono : Component
{
    public GameObject showContainer;

    /// <summary>The height of a row.</summary>
    public float height;

    /// <summary>The height of the list's window.</summary>
    public float maskHeight;
    public float lastY = -9999;
    public int index = -1;

    /// <summary>True once the row has read its number from its name.</summary>
    public bool isShow;

    protected override void OnStart()
    {
        if (!int.TryParse(Name.Replace("item", ""), out int number))
            return;
        index = number;
        isShow = true;
    }

    protected override void OnUpdate()
    {
        if (!isShow || height <= 0 || Transform.Parent is not { } rows)
            return;
        float scrolled = rows.LocalPosition.Y;
        if (Math.Abs(scrolled - lastY) <= 0.01f)
            return;
        float bottom = height * (index + 1);
        showContainer.SetActive(scrolled < bottom && bottom < scrolled + maskHeight + 2 * height);
        lastY = scrolled;
    }
}
