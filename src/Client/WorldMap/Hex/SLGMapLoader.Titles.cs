using kq.city;

namespace kq.ui.view;

/// <summary>Titles: panels that follow the objects within half a screen of the centre.</summary>
public partial class SLGMapLoader
{
    const int MostTitleFailures = 5;

    readonly Dictionary<int, string> prefabDict = [];
    Transform? titleRoot;
    LuaFunctionRef? titleCb;
    Camera? uiCamea;
    bool posDirty;

    /// <summary>
    /// Sets the titles' container and callback. The callback gets (id, type, true, the panel's table) for each new panel, and (id, type,
    /// false) for each removed object. It is not called when a panel leaves the screen.
    /// </summary>
    public void SetTitleConfig(Transform container, LuaFunctionRef? titleUpdate)
    {
        foreach (var thing in AllObjects)
            thing.DropTitle();
        Destroy(titleRoot?.GameObject);
        titleRoot = GameObject.NewElement("titleroot", container).Transform;
        titleRoot.SetAsFirstSibling();
        Held.Replace(ref titleCb, titleUpdate);
        posDirty = true;
    }

    /// <param name="prefab">The template's bundle without its extension; the asset is named like the last part of that path.</param>
    public void AddTitlePrefab(int tp, string prefab) => prefabDict[tp] = prefab;

    void PlaceTitles()
    {
        posDirty = false;
        PlaceTitles(buildDatas);
        PlaceTitles(modelDatas);
        PlaceTitles(teamDatas);
    }

    /// <summary>
    /// Places the objects' titles. Loops by index: the title callback may add and remove objects, and the pass then runs again.
    /// </summary>
    void PlaceTitles<T>(List<T> things)
        where T : MapObject
    {
        for (int i = 0; i < things.Count; i++)
            PlaceTitle(things[i]);
    }

    void PlaceTitle(MapObject thing)
    {
        if (thing.errCnt > MostTitleFailures)
            return;
        if (Math.Abs(thing.x - logicCenter.X) > BLOCK_WIDTH / 2 || Math.Abs(thing.y - logicCenter.Y) > BLOCK_HEIGHT / 2)
        {
            thing.DropTitle();
            return;
        }
        if (thing.title is null)
            CreateTitle(thing);
        if (thing.title is not { } title || uiCamea == null)
            return;
        if (title == null)
        {
            LoggerHelper.Debug($"hex map title is gone:{thing.id}");
            thing.errCnt++;
            posDirty = true;
            return;
        }
        var point = uiCamea.ViewportToWorld(mapCamera.WorldToViewport(trans.TransformPoint(thing.realPos))) with { Z = 0 };
        title.LocalPosition = title.Parent!.InverseTransformPoint(point) + new Vector3(0, thing.offy, 0);
    }

    void CreateTitle(MapObject thing)
    {
        if (titleRoot == null || !prefabDict.TryGetValue(thing.titleTp, out string? path) || PooledViews.Load(path) is not { } panel)
            return;
        thing.title = panel.Transform;
        thing.title.SetParent(titleRoot, false);
        TemplateCopies.WakeScript(panel);
        if (panel.GetComponent<LuaBehaviour>() is { } script)
            titleCb.Report(thing.id, thing.titleTp, true, script.tb);
    }
}
