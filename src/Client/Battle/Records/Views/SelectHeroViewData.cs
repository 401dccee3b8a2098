namespace kq.model;

/// <summary>One hero in the list to choose from. Nothing here uses it; choosing heroes is left to the scripts.</summary>
public class SelectHeroViewData
{
    public bool isReadyFighting;

    public t_Hero? heroData { get; set; }
    public HeroConfig? cfg { get; set; }
}
