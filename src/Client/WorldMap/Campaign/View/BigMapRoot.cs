/// <summary>On the root of the campaign map's scene, to find its controller by.</summary>
public partial class BigMapRoot : Component
{
    [Authored]
    public MapController? map;
}
