namespace kq;

// The AI's walks over the scene's grid, and the stand cells around a hero.
public partial class RoleCtrl
{
    /// <summary>The size of the groups in which stand cells are compared, the nearest group first.</summary>
    const int CELL_GROUP = 8;

    /// <summary>True while a path move runs.</summary>
    public bool isMovingToPos => parent.motion.Is<PathWalk>();

    /// <summary>The stand cells around this hero, nearest first, as last searched.</summary>
    public List<tempbox> zwbox = [];

    /// <summary>The cells that this hero has marked as occupied.</summary>
    List<Reference> zdbox = [];

    /// <summary>The stand cell that the hero walks to or holds; <see cref="endpos"/> is what the hero turns to there.</summary>
    tempbox? endbox;
    Transform? endpos;

    float pathSpeed;

    /// <summary>Asks for a path to a stand cell. Without a cell the hero stays.</summary>
    public void MoveToPos(tempbox? targetPos, float speed, Transform? _endpos)
    {
        if (targetPos == null)
            return;
        endpos = _endpos;
        endbox = targetPos;
        pathSpeed = speed;
        PathFinder?.pushwaitinfo(Ground.Below(Transform.Position), targetPos, findpath);
    }

    /// <summary>The path finder's callback: starts the walk along the path, unless the hero has been sent elsewhere meanwhile.</summary>
    public void findpath(Stack<string>? _path)
    {
        if (despawned || isdie || !IsActive || (parent.motion.IsUnderWay && !isMovingToPos))
            return;
        if (_path is not { Count: > 0 })
        {
            LoggerHelper.Error("path is null");
            StartTask(FirstStartAI());
            return;
        }
        cleanZwBox();
        parent.motion.Begin(new PathWalk(this, _path));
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

    /// <summary>The AI's walk over the grid to its target. The walk waits while the hero may not act, and ends with the model.</summary>
    /// <param name="cells">The cells still to go, as "x|y".</param>
    sealed class PathWalk(RoleCtrl walker, Stack<string> cells) : Motion
    {
        StraightMove leg;

        public override int Pose => eRoleAnimaState.WALK;
        public override bool NeedsModel => true;

        public override bool Start()
        {
            NextLeg();
            return true;
        }

        public override bool Step()
        {
            if (!walker.MayAct || !walker.IsActive)
                return true;
            if (walker._targe is not null && !walker.HasLivingTarget)
                return false;
            walker.LookAt(leg.Direction);
            bool isOnLeg = leg.Step();
            if (walker.IsTargetInReach)
                return false;
            if (isOnLeg)
                return true;
            if (cells.Count > 0)
            {
                NextLeg();
                return true;
            }
            if (walker.endpos != null)
                walker.LookAtPos(walker.endpos.Position);
            return false;
        }

        public override void End() => leg.End();

        void NextLeg()
        {
            string[] cell = cells.Pop().Split('|');
            var waypoint = MyAStar.instance!.objs[int.Parse(cell[0]), int.Parse(cell[1])].Transform.Position;
            leg = new StraightMove(walker.parent, waypoint, walker.pathSpeed, eRoleAnimaState.WALK);
            leg.Start();
        }
    }
}
