namespace kq.city;

/// <summary>Hides the ground under a building's model in a panel, until the model goes back to its pool.</summary>
public class PanelBuilding : Component
{
    GameObject? ground;

    [Callable]
    public void OnDespawn()
    {
        ground?.SetActive(true);
        Destroy(this);
    }

    protected override void OnCreated()
    {
        if (Transform.Find("under")?.GameObject is not { ActiveSelf: true } shown)
            return;
        ground = shown;
        ground.SetActive(false);
    }
}
