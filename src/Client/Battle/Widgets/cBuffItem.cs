namespace kq;

/// <summary>One icon in the buff row over a hero.</summary>
public class cBuffItem
{
    public readonly GameObject? go;
    readonly Image? icon;

    /// <summary>Shows the stack count.</summary>
    readonly Text? layer;

    public cBuffItem(RoleCtrl roleCtrl)
    {
        go = HeadWidgets.Create("BuffItem", roleCtrl.headBuffIconTransform)?.GameObject;
        icon = go?.GetComponentInChildren<Image>(includeInactive: true);
        layer = go?.GetComponentInChildren<Text>(includeInactive: true);
    }

    /// <summary>True when the item has an icon to show.</summary>
    public bool isValid { get; private set; }

    /// <param name="uibuffid">A sprite of the category "buff"; without one the icon is hidden.</param>
    /// <param name="num">The stack count, which is shown from 2 up.</param>
    public void UpdateData(string? uibuffid, int num)
    {
        isValid = !string.IsNullOrEmpty(uibuffid);
        layer?.Content = isValid && num >= 2 ? num.ToString() : "";
        if (isValid && icon != null)
            SpritePool.instance.SetSprite("buff", uibuffid!, icon);
        SetActive(true);
    }

    public void SetActive(bool active) => go?.SetActive(active && isValid);
}
