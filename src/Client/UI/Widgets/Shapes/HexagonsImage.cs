/// <summary>A figure of six values: a fan around a centre whose corners follow six handles, wherever they are moved.</summary>
[Authored]
public class HexagonsImage : Graphic
{
    const int CornerCount = 6;

    /// <summary>The six objects that the corners follow.</summary>
    public GameObject[] pos = [];

    /// <summary>Children that are moved onto the handles; their local positions are the corners.</summary>
    public GameObject[] Targetpos = [];
    public GameObject? centerpos;

    /// <summary>The figure's colour, used in place of the element's own.</summary>
    public Color SixColor = Color.Clear;

    /// <summary>A setting without effect, kept because templates fill it.</summary>
    public GameObject? parent;

    protected override void OnUpdate() => MarkVerticesDirty();

    protected override void PopulateMesh(UiMesh mesh)
    {
        if (centerpos == null || pos.Length < CornerCount || Targetpos.Length < CornerCount)
            return;
        mesh.AddVertex(centerpos.Transform.LocalPosition, SixColor, Vector2.Zero);
        for (int i = 0; i < CornerCount; i++)
        {
            var marker = Targetpos[i].Transform;
            marker.Position = pos[i].Transform.Position;
            marker.Rotation = pos[i].Transform.Rotation;
            mesh.AddVertex(marker.LocalPosition, SixColor, Vector2.Zero);
        }
        mesh.AddFan(closed: true);
    }
}
