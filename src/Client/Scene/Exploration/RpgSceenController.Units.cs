namespace rpg;

// Units and their walks. Cells outside the grid, positions in no cell and unknown ids are logged and ignored.
public partial class RpgSceenController
{
    /// <summary>The type of a role that gets its models only when a script asks for them.</summary>
    const int OtherPlayer = 0;
    const int Player = 1;

    /// <summary>The factor in an NPC's "posid", which is column * factor + row.</summary>
    const int PackedColumn = 10_000;

    readonly Dictionary<uint, RpgUnitBase> unitDic = [];
    RpgUnitBase? MainUnit;

    /// <summary>Like <see cref="AddObjRoleUnit"/>; a role of any type but 0 also gets its models.</summary>
    public RpgUnitBase? AddObjUnit(uint id, int type, float x, float y, float speed, LuaTableRef roledata)
    {
        var unit = AddObjRoleUnit(id, type, x, y, speed, roledata);
        if (type != OtherPlayer)
            (unit as RpgRoleUnit)?.LoadModel();
        return unit;
    }

    /// <summary>Puts a role on the cell x, y, or on any free one when that is blocked. A known id returns its unit unchanged.</summary>
    /// <param name="type">1 for the player, 0 for another player.</param>
    /// <param name="roledata">A table with "heroid" and "horseid".</param>
    public RpgUnitBase? AddObjRoleUnit(uint id, int type, float x, float y, float speed, LuaTableRef roledata)
    {
        if (unitDic.TryGetValue(id, out var known) && known != null)
            return known;
        if (getNode((int)x, (int)y) is not { } given)
            return null;
        uint heroId = roledata.ReadUInt("heroid");
        var unit = NewUnit<RpgRoleUnit>(given.can ? given : getRandom() ?? given);
        unit.initLoad(heroId, roledata.OptionalText("horseid"), roledata);
        unit.id = id;
        unit.moveSpeed = speed;
        unitDic[id] = unit;
        if (type is OtherPlayer or Player)
            unit.moveUpdate = moveUpdate;
        if (type == Player)
        {
            unit.isMainUnit = true;
            unit.movefun = move;
            MainUnit = unit;
            updateCamera();
        }
        return unit;
    }

    /// <summary>Adds an NPC with its model and AI. The NPC has no id.</summary>
    /// <param name="datas">The tables "npcfg" (with "npctype") and "itemcfg" (with "posid"), "resid", "step" and "AIfun".</param>
    public RpgNpcMonsterUnit? AddObjRpgNpc(LuaTableRef datas)
    {
        using var item = datas.ReadTable("itemcfg") ?? throw new ArgumentException("an NPC needs the table itemcfg");
        using var npc = datas.ReadTable("npcfg") ?? throw new ArgumentException("an NPC needs the table npcfg");
        int packed = item.ReadInt("posid");
        if (getNode(packed / PackedColumn, packed % PackedColumn) is not { } node)
            return null;
        var unit = NewUnit<RpgNpcMonsterUnit>(node);
        unit.initAIdata(datas);
        unit.initLoad(npc, datas.OptionalText("resid"));
        return unit;
    }

    /// <summary>
    /// Adds an NPC without a model at a point of the map layer, or on any free cell. The NPC is not registered; type and ts are not used.
    /// </summary>
    public RpgNpcMonsterUnit? AddObjRpgNpcMonsterUnit(uint id, int type, float x, float y, object? ts, float speed)
    {
        var point = new Vector2(x, y);
        var given = checkInMapNode(point);
        if ((given is { can: true } ? given : getRandom() ?? CellAt(point)) is not { } node)
            return null;
        var unit = NewUnit<RpgNpcMonsterUnit>(node);
        unit.id = id;
        unit.moveSpeed = speed;
        return unit;
    }

    /// <summary>Removes a role. Returns false when no role has that id.</summary>
    public bool RemoveObjUnit(uint id)
    {
        if (!unitDic.Remove(id, out var unit))
            return false;
        if (ReferenceEquals(unit, MainUnit))
            MainUnit = null;
        unit.Transform.SetParent(null, true);
        Destroy(unit.GameObject);
        return true;
    }

    /// <summary>Stops the unit and puts it on the cell at once.</summary>
    public void SetRolePos(RpgUnitBase unit, float x, float y)
    {
        if (getNode((int)x, (int)y) is not { } node)
            return;
        unit.StopWalking();
        unit.CancelWaitingWalk();
        unit.point = new Point(node.gridX, node.gridY);
        unit.PlaceOn(node);
        unit.SetTarget(unit.Transform.LocalPosition);
    }

    public void MoveUnit(uint id, int x, int y) => MoveUnitFunc(id, x, y, null);

    public void MoveUnitFunc(uint id, int x, int y, LuaFunctionRef? callback)
    {
        if (unitDic.GetValueOrDefault(id) is { } unit && unit != null)
            WalkToCell(unit, x, y, callback);
        else
            LoggerHelper.Error($"the exploration map has no unit {id}");
    }

    /// <param name="datas">A table with "gridx", "gridy" and perhaps "callback".</param>
    public void MainUnitToNode(LuaTableRef datas)
    {
        if (MainUnit != null)
            WalkToCell(MainUnit, datas.ReadInt("gridx"), datas.ReadInt("gridy"), datas.ReadFunction("callback"));
        else
            LoggerHelper.Error("the exploration map has no unit of the player");
    }

    /// <summary>
    /// Walks between two points of the map layer. A unit that is walking takes the latest request up at the centre of its next cell, and
    /// the callback of its interrupted walk is never called.
    /// </summary>
    public void WalkToNode(RpgUnitBase unit, Vector2 target, Vector2 current, LuaFunctionRef? callback)
    {
        if (CellAt(target) == null)
            return;
        if (unit.walking)
        {
            unit.WalkLater(target, callback, StartWaitingWalk);
            return;
        }
        unit.CancelWaitingWalk();
        WalkCallBack(unit, target, current, callback);
    }

    /// <summary>Starts the walk now. The callback gets true at the target, and at once when there is no path.</summary>
    public void WalkCallBack(RpgUnitBase unit, Vector2 target, Vector2 current, LuaFunctionRef? callback)
    {
        if (findPathPoint(target, current) is { } path)
        {
            unit.doPathing(path, MapNodes, callback);
            return;
        }
        unit.StopWalking();
        using (callback)
            callback.Report(true);
    }

    /// <summary>The path between two points of the map layer; null when there is none.</summary>
    public Point? findPathPoint(Vector2 target, Vector2 current) =>
        CellAt(target) is { } to && CellAt(current) is { } from
            ? AStar?.FindPath(new Point(to.gridX, to.gridY), new Point(from.gridX, from.gridY), false)
            : null;

    void StartWaitingWalk(RpgUnitBase unit, Vector2 target, Vector2 current, LuaFunctionRef? callback) =>
        WalkCallBack(unit, target, PathStart(unit, current), callback);

    /// <summary>
    /// Returns the position where a unit's path starts. A long frame carries a unit past the centre of its cell, perhaps into a blocked one
    /// or off the map. No path starts there and the unit would never walk again, so its own cell stands in for such a position.
    /// </summary>
    Vector2 PathStart(RpgUnitBase unit, Vector2 position) =>
        checkInMapNode(position) is { can: true } || !IsInGrid(unit.GridX, unit.GridY) ? position : MapNodes[unit.GridX, unit.GridY].pos;

    RpgMapNode? CellAt(Vector2 point)
    {
        var node = checkInMapNode(point);
        if (node == null)
            LoggerHelper.Error($"no cell of the exploration map lies at {point}");
        return node;
    }

    void WalkToCell(RpgUnitBase unit, int x, int y, LuaFunctionRef? callback)
    {
        if (getNode(x, y) is { } to && getNode(unit.GridX, unit.GridY) is { } from)
            WalkToNode(unit, to.pos, from.pos, callback);
    }

    T NewUnit<T>(RpgMapNode node)
        where T : RpgUnitBase, new()
    {
        var copy = GameObject.Instantiate(unitbase, RoleLayer);
        copy.SetActive(true);
        var unit = copy.AddComponent<T>();
        unit.nowMapNode = node;
        unit.PlaceOn(node);
        return unit;
    }
}
