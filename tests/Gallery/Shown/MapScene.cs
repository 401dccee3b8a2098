using System.Numerics;
using BUILD;
using Engine;
using kq.city;

namespace Gallery.Shown;

/// <summary>A scene on the ground of the sample town or fort, seen through a camera of its own.</summary>
abstract class MapScene : ClientScene
{
    sealed record Ground(DiamondGrid Grid, Transform Root) : ITileMap
    {
        public float SpriteScale => 100;

        public Transform? GetLayerParent() => Root;

        public Transform? GetTilePoolParent() => null;
    }

    /// <summary>The middle of the town map and of the fort map.</summary>
    protected static readonly Vector2 Middle = new(0, -7.68f);

    /// <summary>Makes the map's camera. The background is red, so that a seam in the ground is seen.</summary>
    protected static Camera NewCamera()
    {
        CameraCtrl.Instance!.SetCameraEnable(false);
        var camera = new GameObject("Map camera").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.CullingMask = 1 << Layers.SlgMap;
        camera.Background = Panel.Red;
        return camera;
    }

    protected static void Look(Camera camera, Vector2 at, float size)
    {
        camera.Transform.Position = new Vector3(at, -10);
        camera.OrthographicSize = size;
    }

    protected static GameObject Draw(string mapName, params string[] layers)
    {
        var map = BuildMapTool.LoadMap(mapName)!;
        var root = new GameObject(mapName);
        var ground = new Ground(DiamondGrid.Of(map, 100), root.Transform);
        foreach (var layer in map.layerInfo.Where(layer => layers.Contains(layer.name)))
            new TileLayer(layer, ground).UpdateLayer();
        return root;
    }
}
