/// <summary>Sits on the root of the campaign map's scene, so that the map's controller can be found.</summary>
public partial class BigMapRoot : Component
{
    [Authored]
    public MapController? map;
}
