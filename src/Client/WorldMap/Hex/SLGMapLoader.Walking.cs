using kq.game;

namespace kq.ui.view;

/// <summary>
/// A walk is planned here and handed to the script a cell at a time; the server's confirmations come back as <see cref="MoveTeam"/>,
/// and only those move the model. Around the current team lies the path grid: green where it can step, red where not.
/// </summary>
public partial class SLGMapLoader : IPathFinderHelper
{
    const float MOVE_TEAM_TM = 0.5f;
    const int WalkPeriod = 500;

    /// <summary>Teams enter only cells of walk level 0.</summary>
    const int TeamWalkLevel = 1;
    const string WalkParameter = "walk";

    static readonly Color DefaultGridColor = new(0, 1, 0, 0.8f);
    static readonly Color BlockGridColor = new(1, 0, 0, 0.8f);

    /// <summary>The planned cells that are not handed over yet, the next one last.</summary>
    readonly List<WalkStep> walkSteps = [];
    IPathFinder? finder;

    /// <summary>The start of the walk that is being planned. It is open, since the team that stands there may block it.</summary>
    (int X, int Y)? walkStart;
    int walkTeamid;
    bool walking;
    LuaFunctionRef? sendMoveCallback;
    GameObject? pathGrid;
    Mesh? pathMesh;

    /// <summary>Sets the callback that gets (team, x, y) and sends this move of one cell to the server.</summary>
    public void SetSendMoveCallback(LuaFunctionRef? callback) => Held.Replace(ref sendMoveCallback, callback);

    /// <summary>
    /// Plans a walk and returns the number of its steps. Returns 0 when the walk is refused, and for a single step to a neighbour, which is
    /// sent at once.
    /// </summary>
    public int PrepareWalk(int teamid, int curx, int cury, int tox, int toy)
    {
        walking = false;
        if (sendMoveCallback == null || finder == null || finder.getWalkLevel(tox, toy) != 0)
            return 0;
        int distance = SLGUtil.gridDist(curx, cury, tox, toy);
        if (distance == 1)
            sendMoveCallback.Report(teamid, tox, toy);
        if (distance <= 1)
            return 0;
        walkSteps.Clear();
        walkStart = (curx, cury);
        finder.find(walkSteps, curx, cury, tox, toy, TeamWalkLevel, useFloyd: false, midData: null);
        walkStart = null;
        if (walkSteps.Count == 0)
            return 0;
        walkSteps.RemoveAt(walkSteps.Count - 1); // the start
        walkTeamid = teamid;
        return walkSteps.Count;
    }

    public void StartWalk()
    {
        if (walkSteps.Count == 0)
            return;
        walking = true;
        TimerManager2.AddTimer(0, WalkPeriod, WalkTimer);
    }

    /// <summary>Stops sending steps. The rest of the plan stays for a later <see cref="StartWalk"/>.</summary>
    public void StopWalk()
    {
        walking = false;
        TimerManager2.DelTimer(WalkTimer);
        pathGrid?.SetActive(true);
    }

    /// <summary>
    /// Queues a step that the server has confirmed. A step that is already queued from the same cell is redirected instead, and the steps
    /// behind it are dropped.
    /// </summary>
    public void MoveTeam(int id, int fromx, int fromy, int tox, int toy, bool cur, bool canWalk)
    {
        if (teamDatas.Find(known => known.id == id) is not { } team)
            return;
        Occupy(team, tox, toy, canWalk);
        int queued = team.steps.FindIndex(step => step.from == (fromx, fromy));
        if (queued >= 0)
        {
            team.steps.RemoveRange(queued + 1, team.steps.Count - queued - 1);
            team.steps[queued].end = SLGUtil.gridToReal(tox, toy);
        }
        else if (team.obj != null)
            QueueStep(team, (fromx, fromy), cur);
    }

    int IPathFinderHelper.getWalkLevel(int x, int y) => gridBlock.Contains(x, y) && walkStart != (x, y) ? 1 : 0;

    Node? IPathFinderHelper.getNode(int x, int y) => null;

    /// <summary>Queues a step to the cell that the team's record holds now.</summary>
    static TeamMove QueueStep(TeamData team, (int, int)? from, bool isCur)
    {
        var step = new TeamMove
        {
            startTm = Time.Now,
            start = team.obj!.LocalPosition,
            end = SLGUtil.gridToReal(team.x, team.y),
            from = from,
            isCur = isCur,
        };
        team.steps.Add(step);
        return step;
    }

    static void Face(TeamData team, TeamMove step)
    {
        if (step.end != step.start)
            team.obj!.LocalRotation = Tilted(35, Rotations.Look(step.end - step.start));
        team.ShowWalking(true);
    }

    void WalkTimer()
    {
        if (!walking || sendMoveCallback == null || walkSteps.Count == 0)
        {
            TimerManager2.DelTimer(WalkTimer);
            return;
        }
        var next = walkSteps[^1].pt;
        walkSteps.RemoveAt(walkSteps.Count - 1); // before the callback, which may plan anew
        sendMoveCallback.Report(walkTeamid, next.x, next.y);
    }

    void UpdateTeamMove()
    {
        for (int i = 0; i < teamDatas.Count; i++)
            if (teamDatas[i] is { steps: [var step, ..] } team && team.obj != null)
                Advance(team, step);
    }

    void Advance(TeamData team, TeamMove step)
    {
        if (!step.started)
        {
            step.started = true;
            Face(team, step);
            if (step.isCur)
                pathGrid?.SetActive(false);
        }
        float part = (Time.Now - step.startTm) / MOVE_TEAM_TM;
        team.obj!.LocalPosition = team.realPos = part < 1 ? Vector3.Lerp(step.start, step.end, part) : step.end;
        posDirty = true;
        if (part >= 1)
            Finish(team, step);
        // centring comes last: it calls the script, which may remove the team
        if (step.isCur)
            MoveCenter(team.realPos);
    }

    void Finish(TeamData team, TeamMove step)
    {
        team.steps.RemoveAt(0);
        if (step.isCur)
        {
            var (x, y) = SLGUtil.realToGrid(step.end);
            CreatePathGrid(x, y);
            pathGrid!.SetActive(team.steps.Count == 0);
        }
        if (team.steps is [var next, ..])
        {
            next.startTm = Time.Now;
            next.start = step.end;
        }
        else
            team.ShowWalking(false);
    }

    /// <summary>Ends the walk of a team that loses its model. The path grid comes back as if the steps had been taken.</summary>
    void DropSteps(TeamData team)
    {
        if (team.steps.Exists(step => step.isCur))
        {
            CreatePathGrid(team.x, team.y);
            pathGrid!.SetActive(true);
        }
        team.steps.Clear();
    }

    void CreatePathGrid(int x, int y)
    {
        foreach (var (neighbourX, neighbourY) in SLGUtil.Neighbours(x, y))
            CreatePathCell(neighbourX, neighbourY);
        pathGrid ??= MeshLists.Show("pathgrid", trans, pathMesh = new Mesh(), LoadMaterial("grid"), PathGridOrder);
        lists.MoveInto(pathMesh!);
    }

    /// <summary>Adds a hexagon of the path grid. The material's texture runs from the centre, at (0, 0), to the rim.</summary>
    void CreatePathCell(int x, int y)
    {
        var color = finder != null && finder.getWalkLevel(x, y) != 0 ? BlockGridColor : DefaultGridColor;
        var centre = SLGUtil.gridToReal(x, y);
        lists.AddTriangles([0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6, 0, 6, 1]);
        lists.AddVertex(centre, Vector2.Zero, color);
        foreach (var corner in SLGUtil.Corners)
            lists.AddVertex(centre + corner, Vector2.One, color);
    }

    sealed class TeamMove
    {
        public float startTm;
        public Vector3 start;
        public Vector3 end;

        /// <summary>The start cell that the server named; null for a step that no confirmation can redirect.</summary>
        public (int X, int Y)? from;
        public bool isCur;
        public bool started;
    }
}
