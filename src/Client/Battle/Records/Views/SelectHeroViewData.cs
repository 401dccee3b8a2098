namespace kq.model;

public class SelectHeroViewData
{
    public bool isReadyFighting;

    public t_Hero? heroData { get; set; }
    public HeroConfig? cfg { get; set; }
}
