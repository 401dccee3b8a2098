/// <summary>A dropdown whose open list shows no item as checked, and that can report the choice of the current item too.</summary>
[LuaVisible("DropdownEx"), Authored]
public class DropdownEx : Dropdown
{
    /// <summary>Whether choosing the current item raises the change event again.</summary>
    public bool m_AlwaysCallback;

    /// <summary>Whether the list opens as that of a plain dropdown does.</summary>
    public bool m_UseBase;

    public override void Show()
    {
        base.Show();
        if (m_UseBase || OpenItems == null)
            return;
        foreach (var toggle in OpenItems.GameObject.GetComponentsInChildren<Toggle>())
        {
            toggle.OnValueChanged.RemoveAllListeners();
            toggle.SetSilently(false);
            toggle.OnValueChanged.AddListener(_ => OnSelectItemEx(toggle));
        }
    }

    public void OnSelectItemEx(Toggle toggle)
    {
        if (!toggle.IsOn)
        {
            toggle.IsOn = true; // the toggle's event calls this method again
            return;
        }
        int index = toggle.Transform.SiblingIndex - 1; // the first child is the template of the items
        if (index < 0)
            return;
        if (index == Value && m_AlwaysCallback)
            OnValueChanged.Raise(index);
        else
            Value = index;
        Hide();
    }

    public void AddOptionsStrs(string[] texts) => AddOptions(texts);

    /// <summary>Adds an option and leaves the caption as it is.</summary>
    public void AddOption(string text) => Options.Add(new DropdownOption(text));
}
