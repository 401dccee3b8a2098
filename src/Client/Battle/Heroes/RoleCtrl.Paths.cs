namespace kq;

// The AI's walks over the scene's grid, and the stand cells around a hero.
public partial class RoleCtrl
{
    /// <summary>The size of the groups in which stand cells are compared, the nearest group first.</summary>
    const int CELL_GROUP = 8;

    /// <summary>True while a path move runs.</summary>
    public bool isMovingToPos;

    /// <summary>The stand cells around this hero, nearest first, as last searched.</summary>
    public List<tempbox> zwbox = [];

    /// <summary>The cells that this hero has marked as occupied.</summary>
    List<Reference> zdbox = [];

    /// <summary>The cells still to go, as "x|y".</summary>
    Stack<string> path = [];

    /// <summary>The stand cell that the hero walks to or holds; <see cref="endpos"/> is what the hero turns to there.</summary>
    tempbox? endbox;
    Transform? endpos;

    /// <summary>Asks for a path to a stand cell. Without a cell the hero stays.</summary>
    public void MoveToPos(tempbox? targetPos, float speed, Transform? _endpos)
    {
        if (targetPos == null)
            return;
        endpos = _endpos;
        endbox = targetPos;
        moveSpeed = speed;
        PathFinder?.pushwaitinfo(Ground.Below(Transform.Position), targetPos, findpath);
    }

    /// <summary>The path finder's callback: starts the walk along the path.</summary>
    public void findpath(Stack<string>? _path)
    {
        if (despawned || isdie || !IsActive)
            return;
        if (_path is not { Count: > 0 })
        {
            LoggerHelper.Error("path is null");
            StartTask(FirstStartAI());
            return;
        }
        path = _path;
        isMovingToPos = true;
        cleanZwBox();
        UpdateNextPos();
        play(eRoleAnimaState.WALK);
    }

    /// <summary>Searches the stand cells around this hero, and marks those under it as occupied.</summary>
    public void findZwBox()
    {
        if (PathFinder is not { } grid)
            return;
        zwbox = grid.showdis(Ground.Below(Transform.Position));
        zdbox = grid.zd;
    }

    public void cleanZwBox()
    {
        foreach (var cell in zdbox)
            cell.Obstacle--;
        zdbox = [];
    }

    /// <summary>Takes a free stand cell beside this hero for an attacker; null when there is none.</summary>
    /// <param name="ord">The attacker's position.</param>
    /// <param name="dis">The attacker's reach.</param>
    public tempbox? getzwBox(Vector3 ord, float dis)
    {
        foreach (var group in zwbox.Chunk(CELL_GROUP))
        {
            var free = Array.FindAll(group, cell => !cell.use && cell.grid.re.Obstacle < 1);
            if (free.Length == 0)
                continue;
            float first = Vector3.Distance(free[0].pos, ord);
            var chosen = free.LastOrDefault(
                cell => Vector3.Distance(cell.pos, Transform.Position) <= dis && Vector3.Distance(cell.pos, ord) < first,
                free[0]
            );
            chosen.use = true;
            return chosen;
        }
        Log.Error("cao");
        return null;
    }

    /// <summary>For developers: colours and numbers the stand cells in their order.</summary>
    [Callable]
    public void showZwBox()
    {
        foreach (var (i, cell) in zwbox.Index())
        {
            cell.grid.re.BoxColor = new Color(0, 1 - i / 100f, 0);
            cell.grid.re.toindex = i;
        }
    }

    [Callable]
    public void showbAttackBoxPoint() => showZwBox();

    static MyAStar? PathFinder => MyAStar.instance != null ? MyAStar.instance : null;

    void Approach(float speed)
    {
        if (PathFinder == null)
        {
            parent.battleScene.ReportMissingPathFinder();
            return;
        }
        _targe!.cleanZwBox();
        _targe.findZwBox();
        MoveToPos(_targe.getzwBox(Transform.Position, CanAttackdis), speed, _targe.Transform);
    }

    void UpdateNextPos()
    {
        string[] cell = path.Pop().Split('|');
        HeadFor(MyAStar.instance!.objs[int.Parse(cell[0]), int.Parse(cell[1])].Transform.Position);
    }

    void DoMovingPath()
    {
        if (_targe is not null && !HasLivingTarget)
        {
            StopMove();
            return;
        }
        LookAt(moveDir);
        if (!TryStep())
            return;
        if (IsTargetInReach)
            StopMove();
        else if (HasPassedTarget)
            OnWaypoint();
    }

    void OnWaypoint()
    {
        if (path.Count > 0)
        {
            UpdateNextPos();
            return;
        }
        if (endpos != null)
            LookAtPos(endpos.Position);
        StopMove();
    }
}
