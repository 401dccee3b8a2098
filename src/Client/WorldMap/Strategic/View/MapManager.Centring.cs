using kq.city;
using SLG;

// Where the view's centre is and may be, and the scripts' animated move.
public partial class MapManager
{
    /// <summary>A scripted move animates this many map units at most, and jumps the rest.</summary>
    public float mapMoveMaxDistance = 10;
    public float mapMoveTime = 0.3f;
    public int mapMoveEase = Ease.Linear;

    /// <summary>
    /// With <see cref="dragMax"/>, the cells by which the centre's bounds are widened at the map's low and high coordinates.
    /// </summary>
    public int dragMin = 4;
    public int dragMax = 4;

    /// <summary>
    /// The far backdrop, which takes the place of the ground from zoom level 1 on. It stays under the camera; its texture scrolls.
    /// </summary>
    public Transform? scaleObjTr;
    public MeshRenderer? scaleObjRd;

    /// <summary>Map units after which the backdrop's texture repeats, along x and y.</summary>
    public float xxx = 120;
    public float yyy = 120;

    /// <summary>The piece that the view is kept on, from 0 to 8; any higher number for the whole map.</summary>
    int mapPos = WorldPieces.Most;
    CentreBounds bounds;

    /// <summary>The last cell that was reported to the move callback.</summary>
    Cell prevGridCenter;
    PointTween? moveTween;
    Vector2 mapMoveToPos;
    LuaFunctionRef? moveEndFunc;

    /// <summary>
    /// A centre that the tile callback asked for. The tiles were half placed then, so the centring waits for the next frame.
    /// </summary>
    Vector2? postponedCentre;

    /// <summary>The view's centre, in the map's space.</summary>
    Vector2 Centre => -root.LocalPosition.AsVector2();

    public void SetCenter(int gridX, int gridY)
    {
        var centre = grid.CentreOf(gridX, gridY);
        SetCenter(centre.X, centre.Y, isTiltStep: false);
    }

    /// <summary>
    /// Sends the view to a point. This ends the glide of a drag, which would pull the view back; a script that only corrects each step of the
    /// glide lets it go on.
    /// </summary>
    /// <param name="isTiltStep">Leaves the glide alone, and the far backdrop where it is.</param>
    public void SetCenter(float worldX, float worldY, bool isTiltStep)
    {
        if (!isTiltStep && dragTween is { IsStepping: false })
            dragTween.Stop();
        CentreOn(new Vector2(worldX, worldY), isTiltStep);
    }

    public void SenCenterWithWorldPos(float worldX, float worldY) => SetCenter(worldX, worldY, isTiltStep: false);

    /// <summary>Keeps the view on a piece from 0 to 8, or with 9 on the whole map, from its next move on.</summary>
    public void SetBianJiePos(int piece)
    {
        mapPos = piece;
        if (pieces != null)
            SetBianJie();
    }

    /// <summary>
    /// Animates the view to a cell. The callback runs at the arrival, and never when a drag or another move comes between.
    /// </summary>
    public void MoveMapToPointWithTween(int key, LuaFunctionRef? arrived)
    {
        StopMoves();
        moveEndFunc = arrived;
        KeyToPos(key, out int x, out int y);
        mapMoveToPos = grid.CentreOf(x, y);
        var way = mapMoveToPos - Centre;
        if (way == Vector2.Zero)
        {
            CentreOn(mapMoveToPos);
            ReportArrival();
            return;
        }
        var animatedEnd = way.Length() <= mapMoveMaxDistance ? mapMoveToPos : Centre + Vector2.Normalize(way) * mapMoveMaxDistance;
        moveTween ??= new PointTween(this, point => CentreOn(point.AsVector2()), EndScriptedMove);
        moveTween.Start(new Vector3(Centre, 0), new Vector3(animatedEnd, 0), mapMoveTime, mapMoveEase);
    }

    void EndScriptedMove()
    {
        if (moveTween!.Point.AsVector2() != mapMoveToPos)
            CentreOn(mapMoveToPos);
        ReportArrival();
    }

    /// <summary>
    /// Calls the arrival callback, unless a script started another move during the last centring: the stored callback then belongs to the
    /// new move.
    /// </summary>
    void ReportArrival()
    {
        if (moveTween is not { IsPlaying: true })
            CallOnce(ref moveEndFunc);
    }

    /// <summary>Stops the view where it is, in a scripted move or a drag's glide.</summary>
    void StopMoves()
    {
        dragTween?.Stop();
        moveTween?.Stop();
        Held.Replace(ref moveEndFunc, null);
    }

    /// <summary>
    /// Centres the view; every move ends here. Beyond the bounds a drag moves nothing, and any other move lands on the nearest cell within
    /// them.
    /// </summary>
    void CentreOn(Vector2 point, bool isTiltStep = false, bool reportsCell = true)
    {
        if (!IsStarted)
            throw NotStarted();
        if (isInTileFunction)
        {
            postponedCentre = point;
            return;
        }
        postponedCentre = null;
        var cell = grid.CellAt(point);
        var allowed = bounds.Clamp(cell);
        if (allowed != cell && !isDragging)
        {
            cell = allowed;
            point = grid.CentreOf(cell.X, cell.Y);
        }
        else if (allowed != cell && !isUseSpecialDrag)
        {
            AnchorDrag();
            // place the blocks anyway: a zoom during the drag may have released them, and shrunk the bounds so that the centre is outside
            Blocks.UpdateBlocks(grid.CellAt(Centre), mapInfo);
            return;
        }

        if (reportsCell && moveFunc != null && cell != prevGridCenter)
        {
            prevGridCenter = cell;
            moveFunc.Report(cell.X, cell.Y);
        }
        Blocks.UpdateBlocks(cell, mapInfo);
        // by somebody else than the finger that drags; a tilt or another map leaves the finger its hold
        bool isSent = isDragging && point != Centre && !isTiltStep && reportsCell && dragTween is not { IsStepping: true };
        root.LocalPosition = new Vector3(-point, 0);
        if (isSent)
        {
            // the finger holds on here, or it would pull the view back
            dragTween?.Stop();
            AnchorDrag();
        }
        if (!isTiltStep && isMaxMapState > 0)
            PlaceBackdrop();
        positionMoveFunc.Report();
    }

    void PlaceBackdrop()
    {
        scaleObjTr?.LocalPosition = new Vector3(Centre, 0);
        scaleObjRd?.Material?.SetTextureOffset("_MainTex", Centre / new Vector2(xxx, yyy));
    }

    void SetBianJie()
    {
        var start = new Cell(0, 0);
        var end = new Cell(mapInfo.allWidth, mapInfo.allHeight);
        if (mapPos < WorldPieces.Most)
        {
            start = new Cell(mapPos % WorldPieces.PerSide * mapInfo.width, mapPos / WorldPieces.PerSide * mapInfo.height);
            end = new Cell(start.X + mapInfo.width, start.Y + mapInfo.height);
        }
        int startInset = Blocks.BLOCK_HEIGHT / 2 - dragMin;
        int endInset = Blocks.BLOCK_HEIGHT / 2 - dragMax;
        bounds = new CentreBounds(new Cell(start.X + startInset, start.Y + startInset), new Cell(end.X - endInset, end.Y - endInset));
    }
}
