using kq.res;

namespace kq.ui.view;

/// <summary>Which water objects the zones use. The view itself never asks for water: this is for a component that does.</summary>
public partial class SLGMapLoader
{
    internal readonly List<WaterItem> waters = [];

    /// <summary>Registers the zone for each of its water ids, once.</summary>
    internal void LoadWater(int x, int y)
    {
        foreach (int id in files?.ZoneWaterIds.GetValueOrDefault(HexMapFiles.ZoneKey(x, y)) ?? [])
        {
            if (waters.Exists(item => item.obj.id == id && item.x == x && item.y == y))
                continue;
            var water = waters.Find(item => item.obj.id == id)?.obj ?? new WaterObj(id);
            water.refcnt++;
            waters.Add(new WaterItem(x, y, water));
        }
    }

    /// <summary>The load callback of a water template; the first parameter is its <see cref="WaterObj"/>.</summary>
    internal void OnLoadWater(EngineObject? template, object?[]? param)
    {
        if (template is not GameObject source || param is not [WaterObj water, ..])
            return;
        water.go = GameObject.Instantiate(source);
        AssetLoader2.Instance?.ReplaceShader(water.go);
        Layers.SetTree(water.go, Layers.SlgMapObj);
        water.go.Transform.SetParent(trans, false);
    }

    internal sealed record WaterItem(int x, int y, WaterObj obj);

    internal sealed class WaterObj(int id)
    {
        public readonly int id = id;
        public int refcnt;
        public GameObject? go;
    }
}
