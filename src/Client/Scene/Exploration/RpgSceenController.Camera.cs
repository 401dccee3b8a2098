namespace rpg;

// The camera follows the player within the map.
public partial class RpgSceenController
{
    const int Top = 0;
    const int Bottom = 1;
    const int Left = 2;
    const int Right = 3;

    /// <summary>The part of the remaining way that the camera goes in a frame.</summary>
    const float FollowShare = 0.5f;
    const float CameraHeightIn3D = -3.5f;
    const float ViewCornerDepth = -5;

    /// <summary>How far above the player the camera of a flat map looks.</summary>
    [Authored]
    public float offsety;

    /// <summary>Markers that are put on the map's corners: top right, bottom right, top left, bottom left.</summary>
    [Authored]
    public GameObject?[] MapcorObjs = new GameObject?[4];

    /// <summary>Markers that are put on the corners of a view around the player: bottom left, top left, top right, bottom right.</summary>
    [Authored]
    public GameObject?[] corObjs = new GameObject?[4];

    /// <summary>The map's top, bottom, left and right, in this object's space.</summary>
    public float[] MapCorValue = new float[4];

    /// <summary>The top, bottom, left and right of the view around the player, in this object's space.</summary>
    public float[] CamMapCorValue = new float[4];

    /// <summary>The top, bottom, left and right limit of the camera's position, in this object's space.</summary>
    public float[] MapCamCorValue = new float[4];

    bool cameraInit;

    /// <summary>One step of the camera towards the player.</summary>
    public void updateCamera()
    {
        if (MainUnit == null)
            return;
        var now = cam.Transform.LocalPosition;
        var target = new Vector3(is3DScene ? CameraTargetIn3D(MainUnit.Transform) : CameraTargetIn2D(MainUnit.Transform), now.Z);
        bool atOnce = is3DScene ? !cameraInit : !CamUpdateMove;
        cameraInit = true;
        cam.Transform.LocalPosition = atOnce ? target : Vector3.Lerp(now, target, FollowShare);
    }

    static Vector2 CameraTargetIn3D(Transform player) =>
        new(Math.Min(Math.Max(player.LocalPosition.X, CamLeftPosX), CamRightPosX), CameraHeightIn3D);

    /// <summary>Returns the camera's target on a flat map. A map that is smaller than the view lies in its middle.</summary>
    Vector2 CameraTargetIn2D(Transform player)
    {
        MeasureMap(map!);
        MeasureView(player.Position + new Vector3(0, offsety, ViewCornerDepth));
        var half = new Vector2(CamMapCorValue[Right] - CamMapCorValue[Left], CamMapCorValue[Top] - CamMapCorValue[Bottom]) / 2;
        SetSides(MapCamCorValue, -half.Y, MapCorValue[Bottom] + half.Y, MapCorValue[Left] + half.X, MapCorValue[Right] - half.X);

        var target = player.LocalPosition.AsVector2() + new Vector2(0, offsety);
        if (CamMapCorValue[Top] >= MapCorValue[Top])
            target.Y = MapCamCorValue[Top];
        if (CamMapCorValue[Bottom] <= MapCorValue[Bottom])
            target.Y = MapCamCorValue[Bottom];
        if (CamMapCorValue[Left] <= MapCorValue[Left])
            target.X = MapCamCorValue[Left];
        if (CamMapCorValue[Right] >= MapCorValue[Right])
            target.X = MapCamCorValue[Right];
        if (MapCamCorValue[Top] < MapCamCorValue[Bottom])
            target.Y = (MapCamCorValue[Top] + MapCamCorValue[Bottom]) / 2;
        if (MapCamCorValue[Left] > MapCamCorValue[Right])
            target.X = (MapCamCorValue[Left] + MapCamCorValue[Right]) / 2;
        return target;
    }

    void MeasureMap(SpriteRenderer backdrop)
    {
        var middle = backdrop.Transform.Position;
        var half = backdrop.Size / 2;
        var topRight = MarkCorner(MapcorObjs, 0, middle, half.X, half.Y);
        var bottomRight = MarkCorner(MapcorObjs, 1, middle, half.X, -half.Y);
        MarkCorner(MapcorObjs, 2, middle, -half.X, half.Y);
        var bottomLeft = MarkCorner(MapcorObjs, 3, middle, -half.X, -half.Y);
        SetSides(MapCorValue, topRight.Y, bottomRight.Y, bottomLeft.X, bottomRight.X);
    }

    void MeasureView(Vector3 middle)
    {
        var half = new Vector2(cam.Aspect, 1) * cam.OrthographicSize;
        var bottomLeft = MarkCorner(corObjs, 0, middle, -half.X, -half.Y);
        MarkCorner(corObjs, 1, middle, -half.X, half.Y);
        var topRight = MarkCorner(corObjs, 2, middle, half.X, half.Y);
        var bottomRight = MarkCorner(corObjs, 3, middle, half.X, -half.Y);
        SetSides(CamMapCorValue, topRight.Y, bottomLeft.Y, bottomLeft.X, bottomRight.X);
    }

    /// <summary>Returns the corner in this object's space, and puts its marker there.</summary>
    Vector3 MarkCorner(GameObject?[] markers, int index, Vector3 middle, float right, float up)
    {
        var corner = middle + new Vector3(right, up, 0);
        if (index < markers.Length)
            markers[index]?.Transform.Position = corner;
        return Transform.InverseTransformPoint(corner);
    }

    static void SetSides(float[] sides, params ReadOnlySpan<float> topBottomLeftRight) => topBottomLeftRight.CopyTo(sides);
}
