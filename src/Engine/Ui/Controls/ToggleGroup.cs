namespace Engine;

/// <summary>A group of toggles of which at most one is on. The old toggle reports off before the new one reports on.</summary>
public class ToggleGroup : Component
{
    /// <summary>Whether pressing the toggle that is on switches it off.</summary>
    [Authored]
    public bool AllowSwitchOff { get; set; }

    /// <summary>The group's active toggles, whether on or off.</summary>
    public IReadOnlyList<Toggle> Toggles => toggles;
    public Toggle? Active => toggles.Find(static t => t.IsOn);

    readonly List<Toggle> toggles = [];

    internal void Join(Toggle toggle)
    {
        if (toggles.Contains(toggle))
            return;
        toggles.Add(toggle);
        if (toggle.IsOn)
            SwitchOthersOff(toggle, true);
    }

    internal bool HasOnBeside(Toggle one)
    {
        foreach (var toggle in toggles)
            if (toggle.IsOn && !ReferenceEquals(toggle, one))
                return true;
        return false;
    }

    internal void Leave(Toggle toggle) => toggles.Remove(toggle);

    internal void SwitchOthersOff(Toggle on, bool tell)
    {
        for (int i = 0; i < toggles.Count; i++)
        {
            var other = toggles[i];
            if (ReferenceEquals(other, on) || !other.IsOn)
                continue;
            if (tell)
                other.IsOn = false;
            else
                other.SetSilently(false);
        }
    }
}
