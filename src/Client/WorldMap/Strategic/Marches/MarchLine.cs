namespace SLG;

/// <summary>
/// An army on the move: a line from cell to cell, a marker that travels along it, and perhaps footprints. The marker starts where the
/// march's old schedule has put it and takes the time that is really left, so one that was sped up goes faster without a jump. The
/// object lives through many marches.
/// </summary>
[LuaVisible]
public class MarchLine : Component
{
    const string ProgressProperty = "_Pos";
    const string AlphaProperty = "_A";
    const string MainTexture = "_MainTex";

    /// <summary>
    /// The least travel time in seconds: a march that is already over arrives in the next frame, never inside the call that draws it.
    /// </summary>
    const float ShortestTravel = 0.001f;

    /// <summary>The line renderer's sorting order; read at the first <see cref="Init"/>.</summary>
    [Authored]
    public int sortingOrder = 8000;

    /// <summary>The colour of the strip that <see cref="DrawLine1"/> draws.</summary>
    [Authored, LuaHidden]
    public Color DefaultGridColor;

    MapManager mapManager;
    MarchLineInfo lineInfo;
    LineRenderer? lineRender;
    LuaFunctionRef? callback;
    GameObject? marchObj;
    PointTween? tweenr;
    MarchStrip? pathGrid;
    Vector3 fromV;
    Vector3 curTo;

    /// <summary>The marker's current position.</summary>
    Vector3 curFrom;
    float initShaderAlpha;

    Material? Material => lineRender?.Material;

    /// <summary>Draws a march. If the march brings no marker, the line keeps the one that it has.</summary>
    public void Init(MarchLineInfo info, MapManager view)
    {
        lineInfo = info;
        mapManager = view;
        if (lineRender == null)
            TakeRenderer();
        Transform.SetParent(view.GetMarchLineParent(), false);
        Transform.LocalScale = Vector3.One;
        Transform.LocalPosition = Vector3.Zero;
        Material?.MainTexture = info.texture2d;
        Held.Replace(ref callback, info.callback);
        if (info.marchObj != null)
            TakeMarker(info.marchObj);
        Name = "line_" + info.lineId;
        DrawLine(info.fromX, info.fromY, info.toX, info.toY, info.startTime, info.endTime, info.serverTime, info.preEndTime);
    }

    public void SetShaderAlpha(float alpha) => Material?.SetFloat(AlphaProperty, alpha);

    public void SetIsShowLine(bool isShown) => lineRender?.Enabled = isShown;

    /// <summary>Ends the march: the marker jumps to the target, and the arrival callback is released without a call.</summary>
    public void Release()
    {
        Held.Replace(ref callback, null);
        tweenr?.Skip();
    }

    /// <summary>Returns the marker's position in the map's space.</summary>
    public Vector3 OnGetFromVector3() => curFrom;

    [LuaHidden]
    public void DrawLine(int fromX, int fromY, int toX, int toY, long startTime, long endTime, long serverTime, long preEndTime)
    {
        fromV = mapManager.PositionOf(fromX, fromY);
        curTo = mapManager.PositionOf(toX, toY);
        lineRender?.SetPoint(0, fromV);
        lineRender?.SetPoint(1, curTo);

        long planned = Math.Max(1, (preEndTime != 0 ? preEndTime : endTime) - startTime);
        double progress = Math.Clamp((serverTime - startTime) / (double)planned, 0, 1);
        OnSetVector3(Vector3.Lerp(fromV, curTo, (float)progress));

        tweenr ??= new PointTween(this, OnSetVector3, OnComplete);
        tweenr.Start(curFrom, curTo, Math.Max(ShortestTravel, (endTime - serverTime) / 1000f), Ease.Linear);
    }

    /// <summary>Draws the way between two cells as a plain strip of its own, apart from any march.</summary>
    [LuaHidden]
    public void DrawLine1(int fromX, int fromY, int toX, int toY) =>
        (pathGrid ??= new MarchStrip()).Draw(mapManager.PositionOf(fromX, fromY), mapManager.PositionOf(toX, toY), DefaultGridColor);

    /// <summary>Resets a line that comes from the pool, so that nothing of the last army stays with it.</summary>
    internal void Renew()
    {
        if (lineRender == null)
            return;
        PutAside(marchObj?.Transform);
        PutAside(lineInfo.footMarkTr);
        marchObj = null;
        SetShaderAlpha(initShaderAlpha);
        SetIsShowLine(true);
        GameObject.SetActive(true);
    }

    protected override void OnDestroyed() => Held.Replace(ref callback, null);

    void TakeRenderer()
    {
        lineRender = GetComponent<LineRenderer>() ?? throw new InvalidOperationException($"the march line '{Name}' has no LineRenderer");
        lineRender.SortingOrder = sortingOrder;
        initShaderAlpha = Material?.GetFloat(AlphaProperty) ?? 1;
    }

    void TakeMarker(GameObject marker)
    {
        if (marker != marchObj)
            PutAside(marchObj?.Transform);
        marchObj = marker;
        marker.Transform.SetParent(Transform, false);
        marker.Transform.LocalEulerAngles = mapManager.GetSCameraAngel();
    }

    /// <summary>
    /// Moves a leftover marker from under the line to the pool's parent. Markers belong to the scripts, so none is destroyed.
    /// </summary>
    void PutAside(Transform? leftover)
    {
        if (leftover != null && leftover.Parent == Transform)
            leftover.SetParent(mapManager.GetPoolParent(), false);
    }

    void OnSetVector3(Vector3 point)
    {
        curFrom = point;
        UpdatePosition();
    }

    void UpdatePosition()
    {
        float walked = Vector3.Distance(fromV, curFrom);
        float total = Vector3.Distance(fromV, curTo);
        if (Material is { } material)
        {
            material.SetFloat(ProgressProperty, total > 0 ? walked / total : 0);
            float scrolled = walked * material.GetTextureScale(MainTexture).X * mapManager.lineMoveSpeed;
            material.SetTextureOffset(MainTexture, new Vector2(-scrolled, 0));
        }
        if (marchObj != null)
            marchObj.Transform.LocalPosition = curFrom;
        lineInfo.DrawTrail(fromV, walked);
    }

    void OnComplete() => callback.Report(lineInfo.lineId);
}
