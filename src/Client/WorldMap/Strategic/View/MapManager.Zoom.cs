using SLG;

// The zoom is the camera's local z: the more negative, the farther. Each zoom level shows fewer tiles in larger blocks.
public partial class MapManager
{
    /// <summary>How much the trees grow for each unit of zoom within level 1.</summary>
    const float treeScaleNum = 0.2f;

    /// <summary>The notches of the wheel that take the zoom through its normal range.</summary>
    const float NotchesForAll = 10;

    // tile layers by their place in the list
    const int TreeLayer = 1;
    const int MountainLayer = 4;
    static readonly int[] NearLayers = [0, 2, 3];

    /// <summary>The level that shows the mountains' far form.</summary>
    const int FarFormLevel = 4;
    const float FarFormScale = 3;

    /// <summary>The zoom at the start.</summary>
    public float defaultMapScale = -11;

    /// <summary>The far end of the normal range. The zoom may pass it; scripts hear of that.</summary>
    public float maxMapScale = -17;

    /// <summary>The near end of the normal range; the zoom never passes it.</summary>
    public float minMapScale = -1;

    /// <summary>The farthest zoom; farther ones are ignored.</summary>
    public float maxMaxScale = -50;

    /// <summary>The zoom beyond which each level begins, and one more where the last one ends.</summary>
    public float[]? allMapLevel;

    /// <summary>The zoom at which the blocks of each level are measured.</summary>
    public float[]? allMapLevel2;

    /// <summary>Blocks are also measured anew when the zoom passes <see cref="defaultMapScale"/>.</summary>
    public bool isNeedScaleMapBlock;

    /// <summary>The change of zoom for each pixel that two fingers spread.</summary>
    public float multTouchScaleSpeed = 0.01f;

    /// <summary>Whether pinch and wheel change the zoom.</summary>
    public bool isCanScaleMap = true;
    public float mapScaleTime = 0.3f;
    public int mapScaleEase = Ease.Linear;

    /// <summary>Whether scripts are told when the zoom leaves the normal range.</summary>
    public bool slgScaleMaxOrMinTrigger = true;

    /// <summary>Whether every zoom is reported to scripts a second time, when its level is in place.</summary>
    public bool slgScaleChangeTrigger;

    /// <summary>Whether scripts are told when the zoom crosses <see cref="slgLineModelTriggerValue"/>.</summary>
    public bool slgLineModelScaleTrigger = true;
    public int slgLineModelTriggerValue;

    /// <summary>The zoom level.</summary>
    int isMaxMapState;

    /// <summary>
    /// The zoom at which <see cref="isNeedScaleMapBlock"/> measures: the default zoom, or the far end of the normal range.
    /// </summary>
    float curMapScaleLevel;
    bool isOutOfRange;
    bool isNearerThanCrossing;
    PointTween? zoomTween;
    LuaFunctionRef? zoomEndFunc;

    float CameraZ => sCamera.Transform.LocalPosition.Z;

    /// <summary>Sets the zoom. One call changes the level by one at most, however far it moves the camera.</summary>
    public void SetMapScale(float z)
    {
        if (z < maxMaxScale || float.IsNaN(z))
            return;
        if (z < maxMapScale || z > minMapScale)
            ReportOutOfRange(isTooFar: z < maxMapScale);
        if (z > minMapScale)
            return;
        mapScaleChangeFunc.Report(z);

        int level = NextLevel(z);
        if (level != isMaxMapState)
            EnterLevel(level);
        else if (level == 1)
            GrowTrees(z);

        ReportZoom(z);
        FollowZoom(z);
    }

    /// <summary>Sets the zoom, after widening the normal range to include it.</summary>
    public void SetMapScaleForGm(float z)
    {
        if (z < maxMapScale)
            maxMapScale = z;
        else if (z > minMapScale)
            minMapScale = z;
        SetMapScale(z);
    }

    /// <summary>Animates only the camera: the level stays, and no zoom callback is told.</summary>
    public void ScaleMapWithTween(float z, LuaFunctionRef? arrived)
    {
        StopScriptedZoom();
        zoomEndFunc = arrived;
        if (CameraZ == z)
        {
            CallOnce(ref zoomEndFunc);
            return;
        }
        zoomTween ??= new PointTween(this, point => PlaceCamera(point.Z), () => CallOnce(ref zoomEndFunc));
        zoomTween.Start(new Vector3(0, 0, CameraZ), new Vector3(0, 0, z), mapScaleTime, mapScaleEase);
    }

    internal void OnPinch(Pinch pinch)
    {
        if (pinch.IsNew)
            isDragging = false; // without a glide, and unreported
        else if (IsStarted && isCanScaleMap)
            SetMapScale(CameraZ + pinch.Parted * multTouchScaleSpeed);
    }

    internal void OnScroll(float notches)
    {
        if (!IsStarted || !isCanScaleMap)
            return;
        // one by one, since a call changes the level by one at most
        for (; notches != 0; notches -= Math.Clamp(notches, -1, 1))
            ScrollTo(CameraZ + Math.Clamp(notches, -1, 1) * (minMapScale - maxMapScale) / NotchesForAll);
    }

    static float EntryOf(float[]? levels, int level, string listName) =>
        level < levels?.Length ? levels[level] : throw new InvalidOperationException($"{listName} has no entry for zoom level {level}");

    void StopScriptedZoom()
    {
        zoomTween?.Stop();
        Held.Replace(ref zoomEndFunc, null);
    }

    /// <summary>Sets the zoom, but stops at a limit beyond which zooms are ignored. Only a step from the limit itself goes on.</summary>
    void ScrollTo(float z)
    {
        if (CameraZ < minMapScale)
            z = Math.Min(z, minMapScale);
        if (CameraZ > maxMaxScale)
            z = Math.Max(z, maxMaxScale);
        SetMapScale(z);
    }

    float BeginningOf(int level) => EntryOf(allMapLevel, level, nameof(allMapLevel));

    int NextLevel(float z)
    {
        if (z >= BeginningOf(isMaxMapState))
            return Math.Max(0, isMaxMapState - 1);
        return z < BeginningOf(isMaxMapState + 1) ? isMaxMapState + 1 : isMaxMapState;
    }

    void EnterLevel(int level)
    {
        if (layerComponents.Count <= MountainLayer)
            throw new InvalidOperationException($"zoom levels need {MountainLayer + 1} tile layers; the map has {layerComponents.Count}");
        Blocks.ReleaseAll(mapInfo);
        isMaxMapState = level;
        ShowLayersOf(level);
        MeasureBlocksAt(EntryOf(allMapLevel2, level, nameof(allMapLevel2)));
        PlaceBlocksAnew();
    }

    /// <summary>
    /// Places the blocks around the centre, or around one that the tile callback asked for while the old blocks were released.
    /// </summary>
    void PlaceBlocksAnew() => CentreOn(postponedCentre ?? Centre);

    /// <summary>Shows a zoom level's layers. Levels come one after another, so each only sets what differs from its neighbours.</summary>
    void ShowLayersOf(int level)
    {
        foreach (int layer in NearLayers)
            layerComponents[layer].SetLayerActive(level == 0);
        scaleObjTr?.GameObject.SetActive(level > 0);
        if (level > 0)
            PlaceBackdrop();

        var trees = layerComponents[TreeLayer];
        var mountains = layerComponents[MountainLayer];
        switch (level)
        {
            case 0:
                trees.SetLayerScale(1);
                break;
            case 2:
                trees.SetLayerActive(true);
                trees.SetLayerScale(TreeScaleAt(BeginningOf(2)));
                break;
            case 3:
                trees.SetLayerActive(false);
                mountains.SetNormolLayer();
                mountains.SetLayerScale(1);
                break;
            case FarFormLevel:
                mountains.SetShowLayer(0);
                mountains.SetLayerScale(FarFormScale);
                break;
        }
    }

    float TreeScaleAt(float z) => (BeginningOf(1) - z) * treeScaleNum + 1;

    void GrowTrees(float z)
    {
        layerComponents[TreeLayer].SetLayerScale(TreeScaleAt(z));
        layerComponents[TreeLayer].UpdateLayerScale();
    }

    void ReportOutOfRange(bool isTooFar)
    {
        if (!slgScaleMaxOrMinTrigger || isOutOfRange)
            return;
        isOutOfRange = true;
        slgScaleMaxOrMinTriggerFunc.Report(isTooFar, true);
    }

    /// <summary>
    /// Reports a zoom to scripts. Every accepted zoom counts as back in range, so one beyond the far end is reported as out of range and
    /// then as in range.
    /// </summary>
    void ReportZoom(float z)
    {
        if (isOutOfRange)
        {
            isOutOfRange = false;
            slgScaleMaxOrMinTriggerFunc.Report(false, false);
        }
        if (slgScaleChangeTrigger)
            slgScaleChangeTriggerFunc.Report(z);
        bool isNearer = z > slgLineModelTriggerValue;
        if (slgLineModelScaleTrigger && isNearer != isNearerThanCrossing)
        {
            isNearerThanCrossing = isNearer;
            lineModelShowTriggerFunc.Report(isNearer);
        }
    }

    /// <summary>
    /// Moves the camera to a zoom. With <see cref="isNeedScaleMapBlock"/>, the blocks are measured anew when the zoom crosses the default
    /// zoom.
    /// </summary>
    void FollowZoom(float z)
    {
        float blockZoom = z > defaultMapScale ? defaultMapScale : maxMapScale;
        bool measuresAnew = isNeedScaleMapBlock && blockZoom != curMapScaleLevel;
        curMapScaleLevel = blockZoom;
        if (!measuresAnew)
            PlaceCamera(z);
        else if (CameraZ != maxMapScale)
        {
            Blocks.ReleaseAll(mapInfo);
            MeasureBlocksAt(blockZoom);
            PlaceCamera(z);
            PlaceBlocksAnew();
        }
    }

    /// <summary>
    /// Puts the camera at a zoom, and so high that its line of sight meets the plane at y = 0, where <see cref="root"/> brings the view's
    /// centre.
    /// </summary>
    void PlaceCamera(float z)
    {
        var camera = sCamera.Transform;
        float pitch = float.DegreesToRadians(camera.LocalEulerAngles.X);
        camera.LocalPosition = new Vector3(camera.LocalPosition.X, Math.Abs(z) * MathF.Tan(pitch), z);
    }
}
