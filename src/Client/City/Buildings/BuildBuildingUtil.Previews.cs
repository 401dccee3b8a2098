using System.Globalization;
using BUILD;
using kq.city;

// Models that belong to no registered building: previews on the map's markers, and buildings in panels.
public static partial class BuildBuildingUtil
{
    const string PreviewName = "building";
    const string FlashShader = "Game/Build/Sprite Flash and Translate";
    const float PanelScale = 80;
    const int OrderWithoutCanvas = 200;

    /// <summary>The offset by which a building floats while it has no place yet.</summary>
    internal static Vector4 Lifted => new(0, 0.3f, 0, 0);

    /// <summary>Puts a flashing copy of a tree on the selection marker, in the place of all that hangs there.</summary>
    public static void SetSelectTree(int posId, string? resname, int sortingOrder)
    {
        if (string.IsNullOrEmpty(resname) || mapManager == null)
            return;
        var marker = mapManager.selectTrans;
        EmptyMarker(marker);
        if (mapManager.getTreeByPosId(posId) is { } tree)
        {
            var copy = TileSprites.Create();
            copy.Name = "tree";
            BuildMapTool.LoadCity(resname, copy);
            copy.SortingOrder = sortingOrder;
            copy.Transform.SetParent(marker, false);
            copy.Transform.Position = tree.Position;
            // a tree lacks the parts that wear the buildings' selection material, so it gets one of its own
            copy.SharedMaterial = new Material(Shader.Find(FlashShader));
            BuildingMatManager.SetFlash(copy.SharedMaterial, Vector4.Zero, ColorChangeTime, MinBrightness);
            BuildingMatManager.SetSelectMat(marker.GameObject, Vector4.Zero, ColorChangeTime, MinBrightness);
        }
        mapManager.SetActive_SelectRoot(true);
    }

    /// <summary>Replaces the children of a marker with a highlighted model, and shows the marker once the model has loaded.</summary>
    /// <param name="resname">Empty for the model of that gid.</param>
    /// <param name="isCreating">Whether the model is shown as a building site.</param>
    public static void SetTempSprite(Transform trans, string? resname, int sortingOrder, int gid, bool isCreating, bool isTemp)
    {
        if (string.IsNullOrEmpty(resname))
            resname = GetResNameByGId(gid);
        if (resname == "")
            return;
        EmptyMarker(trans);
        loads.Start(
            resname,
            Layers.SlgMap,
            new()
            {
                PreviewRoot = trans,
                Accepts = () => trans.IsStaying,
                Show = model => ShowPreview(model, trans, sortingOrder, gid, isCreating),
            }
        );
    }

    /// <summary>Makes a preview of a model that a script has loaded.</summary>
    /// <param name="parameters">Marker, sorting order, gid and whether it is a building site.</param>
    public static void OnLoadSelect(GameObject? instance, object?[] parameters)
    {
        if (parameters is not [Transform trans, var order, var gid, var isCreating, ..])
            throw new ArgumentException("expected a transform, a sorting order, a gid and a flag", nameof(parameters));
        if (instance != null)
            ShowPreview(
                instance,
                trans,
                Convert.ToInt32(order, CultureInfo.InvariantCulture),
                Convert.ToInt32(gid, CultureInfo.InvariantCulture),
                isCreating is true
            );
    }

    /// <summary>Gives the selection material with these values to a building, or to the buildings on a marker.</summary>
    public static void SetSelectTranslateAndFlash(Transform? selectTrans, Vector4 value, float colorChangeTime, float brightness)
    {
        if (selectTrans == null)
            return;
        if (selectTrans.Find("main") != null)
            BuildingMatManager.SetSelectMat(selectTrans.GameObject, value, colorChangeTime, brightness);
        else
            for (int i = 0; i < selectTrans.ChildCount; i++)
                BuildingMatManager.SetSelectMat(selectTrans.GetChild(i).GameObject, value, colorChangeTime, brightness);
    }

    /// <summary>
    /// Shows a model just above the canvas that holds <paramref name="parent"/>; <paramref name="sortingOrder"/> is ignored.
    /// </summary>
    public static void LoadBuildingOnUI(string modelName, Transform parent, int sortingOrder)
    {
        // a late model is dropped when its holder is gone: a destroyed panel, or a list row that went back to its pool
        var holder = new ModelUse(parent.GameObject.GetComponentInParent<PoolGameObject>()?.GameObject ?? parent.GameObject);
        loads.Start(
            modelName,
            Layers.UI,
            new() { Accepts = () => parent.IsStaying && !holder.IsOver, Show = model => ShowInPanel(model, parent) }
        );
    }

    /// <summary>Cancels the load of a marker's preview, which would show the marker again on arrival.</summary>
    internal static void CancelPreview(Transform marker) => loads.Cancel(load => ReferenceEquals(load.PreviewRoot, marker));

    /// <summary>Removes the children of a marker. A registered building among them is deleted too.</summary>
    static void EmptyMarker(Transform marker)
    {
        CancelPreview(marker);
        for (int i = marker.ChildCount - 1; i >= 0; i--)
        {
            var child = marker.GetChild(i).GameObject;
            if (child.GetComponent<BuildBuildingCtrl>()?.parent is { } record && GetBuildingSrc(record.ID) == record)
                Unregister(record.ID);
            else if (child.GetComponent<PoolGameObject>() is { } pooled)
            {
                BuildingMatManager.ResetMat(child);
                pooled.Dispose();
            }
            if (child.Transform.Parent == marker)
                EngineObject.DestroyImmediate(child);
        }
    }

    static void ShowPreview(GameObject model, Transform marker, int sortingOrder, int gid, bool isCreating)
    {
        BuildingModels.Attach(model, marker, PreviewName, Layers.SlgMap);
        PartOrders.Set(model, sortingOrder);
        BuildingModels.ShowSiteMarker(model.Transform, isCreating);
        Highlight(model, gid);
        marker.GameObject.SetActive(true);
    }

    static void ShowInPanel(GameObject model, Transform parent)
    {
        BuildingModels.Attach(model, parent, "Building", Layers.UI);
        model.Transform.LocalScale = new Vector3(PanelScale);
        model.AddComponent<PanelBuilding>();
        BuildingModels.RemoveSiegeBar(model);
        int order = model.GetComponentInParent<Canvas>() is { } canvas ? canvas.SortingOrder + 1 : OrderWithoutCanvas;
        PartOrders.Set(model, order, inPanel: true);
        BuildingModels.ShowSiteMarker(model.Transform, false);
    }

    /// <summary>The building being placed floats; any other flashes.</summary>
    static void Highlight(GameObject model, int gid)
    {
        if (gid == BuildMapManager.NewBuildingGid)
            BuildingMatManager.SetSelectMat(model, Lifted, 0, 0);
        else
            BuildingMatManager.SetSelectMat(model, Vector4.Zero, ColorChangeTime, MinBrightness);
    }
}
