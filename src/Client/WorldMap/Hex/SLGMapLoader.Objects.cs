namespace kq.ui.view;

/// <summary>What scripts put on the map: buildings, which are flat pictures in one mesh, standing models, and teams.</summary>
public partial class SLGMapLoader
{
    const int ModelKind = 2;
    const int TeamKind = 11;
    const float ModelScale = 100;

    /// <summary>The stretch that makes up for the camera's slant on pictures that lie in the plane.</summary>
    const float Stretch = 1.414f;
    const int TeamQueue = 3001;

    readonly BlockedCells gridBlock = new();

    /// <summary>The buildings in their drawing order: by row, then by column.</summary>
    readonly List<BuildData> buildDatas = [];
    readonly List<ModelData> modelDatas = [];
    readonly List<TeamData> teamDatas = [];
    bool buildDirty;
    Mesh? buildingMesh;
    Material? matBuild;

    IEnumerable<MapObject> AllObjects => buildDatas.Concat<MapObject>(modelDatas).Concat(teamDatas);

    /// <summary>
    /// Adds a building, or changes its picture and cell. A town (<paramref name="isTown"/> 1) blocks the ring around its cell.
    /// </summary>
    /// <param name="imgWidth">The side of the whole picture, in pixels.</param>
    public void ShowCity(int id, int titleTp, string sp, int x, int y, int imgWidth, int isTown, float offy)
    {
        var building =
            buildDatas.Find(known => known.id == id)
            ?? new BuildData
            {
                id = id,
                titleTp = titleTp,
                offy = offy,
                imgWidth = imgWidth,
            };
        gridBlock.Release(building);
        foreach (var (blockedX, blockedY) in isTown == 1 ? SLGUtil.Neighbours(x, y) : [(x, y)])
            gridBlock.Add(building, blockedX, blockedY);
        if (building.sp == sp && building.x == x && building.y == y)
            return;
        building.sp = sp;
        building.PutOn(x, y);
        buildDatas.Remove(building);
        buildDatas.Insert(buildDatas.Count(other => other.y < y || (other.y == y && other.x < x)), building);
        buildDirty = true;
        posDirty = true;
    }

    /// <summary>Adds a standing model, or changes its figure and cell. It blocks its cell when <paramref name="canWalk"/> is 0.</summary>
    public void ShowModel(int id, int titleTp, string model, int x, int y, int canWalk, float offy)
    {
        var data = modelDatas.Find(known => known.id == id);
        if (data == null)
        {
            data = new ModelData
            {
                id = id,
                titleTp = titleTp,
                offy = offy,
            };
            modelDatas.Add(data);
        }
        Occupy(data, x, y, canWalk != 0);
        data.PutOn(x, y);
        posDirty = true;
        if (data.model != model)
            LoadModel(data, model, () => data.obj!.LocalRotation = Tilted(35, Rotations.Euler(0, 135, 0)));
        else
            data.obj?.LocalPosition = data.realPos;
    }

    /// <summary>Does nothing; scripts may still call it.</summary>
    public void ShowTeam(int teamid, string model, int x, int y) { }

    /// <summary>
    /// Makes a team, changes its model, or lets it walk to the cell. The view follows the current team (<paramref name="cur"/> 1).
    /// </summary>
    public void MoveOrCreateTeam(int id, string model, int x, int y, int cur, float offy, int canWalk, int titleTp)
    {
        posDirty = true;
        var team = teamDatas.Find(known => known.id == id);
        bool moved = team == null || team.x != x || team.y != y;
        if (team == null)
            teamDatas.Add(team = new TeamData { id = id, titleTp = titleTp });
        if (moved)
            Occupy(team, x, y, canWalk != 0);
        if (team.model != model)
        {
            team.offy = offy;
            team.isCur = cur == 1;
            DropSteps(team);
            team.PutOn(x, y);
            LoadModel(team, model, () => OnTeamArrived(team));
        }
        else if (team.obj != null)
        {
            team.isCur = cur == 1;
            if (moved)
                Face(team, QueueStep(team, from: null, team.isCur));
        }
    }

    /// <param name="tp">11 for a team, 2 for a model, anything else for a building.</param>
    public void RemoveObj(int id, int tp)
    {
        LoggerHelper.Debug($"hex map remove:{id},{tp}");
        var removed = tp switch
        {
            TeamKind => Take(teamDatas, id),
            ModelKind => Take(modelDatas, id),
            _ => Take(buildDatas, id),
        };
        if (removed == null)
            return;
        buildDirty |= removed is BuildData;
        posDirty = true;
        gridBlock.Release(removed);
        if (removed is TeamData team)
            DropSteps(team);
        Dispose(removed);
        titleCb.Report(id, removed.titleTp, false);
    }

    static MapObject? Take<T>(List<T> records, int id)
        where T : MapObject
    {
        var found = records.Find(record => record.id == id);
        if (found != null)
            records.Remove(found);
        return found;
    }

    /// <summary>Models lean back, so that the camera sees their faces.</summary>
    static Quaternion Tilted(float degrees, Quaternion rotation) => Rotations.Euler(degrees, 0, 0) * rotation;

    static void Dispose(MapObject thing)
    {
        thing.DropTitle();
        (thing as ModelData)?.DropModel();
    }

    /// <summary>Moves an object's record and the cell that it blocks. A team's model follows later, with a step.</summary>
    void Occupy(ModelData data, int x, int y, bool canWalk)
    {
        data.x = x;
        data.y = y;
        gridBlock.Release(data);
        if (!canWalk)
            gridBlock.Add(data, x, y);
    }

    /// <summary>
    /// Loads an object's model. A model that arrives after a newer request, or after the object's removal, is given back.
    /// </summary>
    void LoadModel(ModelData data, string model, Action placed)
    {
        data.DropModel();
        data.model = model;
        object request = data.request = new object();
        ModelManager
            .GetInst()
            .LoadRole(
                model,
                Layers.SlgMapObj,
                (loaded, _) =>
                {
                    if (loaded is not GameObject arrived)
                        return;
                    if (data.request != request)
                    {
                        GameObjectUtil.DisposeGameObject(arrived);
                        return;
                    }
                    data.TakeModel(arrived, trans);
                    posDirty = true;
                    placed();
                }
            );
    }

    void OnTeamArrived(TeamData team)
    {
        team.obj!.LocalRotation = Tilted(45, Rotations.Euler(0, 180, 0));
        // set on the model's own copy of the material, which ends when the model is given back: other scenes use the shared one
        team.obj.GameObject.GetComponentInChildren<SkinnedMeshRenderer>()?.Material?.RenderQueue = TeamQueue;
        if (team.isCur)
            MoveCenter(team.realPos);
    }

    void GenerateBuilds()
    {
        buildDirty = false;
        buildDatas.ForEach(GenerateBuild);
        if (buildingMesh == null && lists.VertexCount > 0)
            MeshLists.Show("build", trans, buildingMesh = new Mesh(), matBuild, BuildingOrder);
        if (buildingMesh != null)
            lists.MoveInto(buildingMesh);
    }

    /// <summary>Adds a building's quad. All buildings share one material, so their sprites must lie in one texture.</summary>
    void GenerateBuild(BuildData building)
    {
        if (LoadSprite(building.sp ?? "") is not { } sprite)
        {
            LoggerHelper.Error("not found sprite:" + building.sp);
            return;
        }
        if ((matBuild ??= MaterialFor(sprite)) == null)
            return;
        matBuild!.MainTexture = sprite.Texture;
        var (size, centre) = PackedPart(sprite, building.imgWidth);
        var position = building.realPos + new Vector3(centre.X, 1, Stretch * centre.Y - 1);
        lists.AddQuad(position, Vector3.UnitX * size.X * IMG_SCALE / 2, Vector3.UnitZ * size.Y * Stretch * IMG_SCALE / 2, sprite.OuterUv);
    }

    abstract class MapObject
    {
        public int id;
        public int x;
        public int y;

        /// <summary>The position of the object's title, in the map layer's space.</summary>
        public Vector3 realPos;
        public int titleTp;
        public float offy;

        /// <summary>The title panel; it exists only while the object is near the centre.</summary>
        public Transform? title;

        /// <summary>How often the title was found destroyed by other code.</summary>
        public int errCnt;

        public void PutOn(int cellX, int cellY)
        {
            x = cellX;
            y = cellY;
            realPos = SLGUtil.gridToReal(x, y);
        }

        public void DropTitle()
        {
            GameObjectUtil.DisposeGameObject(title?.GameObject);
            title = null;
        }
    }

    sealed class BuildData : MapObject
    {
        public string? sp;
        public int imgWidth;
    }

    class ModelData : MapObject
    {
        public string? model;
        public Transform? obj;

        /// <summary>The token of the latest model load; the result of any other load is given back.</summary>
        public object? request;
        (Renderer Renderer, int Order)[] ownOrders = [];
        bool isWalking;

        public void TakeModel(GameObject arrived, Transform parent)
        {
            PutOn(x, y);
            obj = arrived.Transform;
            obj.SetParent(parent, false);
            obj.LocalPosition = realPos;
            obj.LocalScale = new Vector3(ModelScale);
            ownOrders = [.. arrived.GetComponentsInChildren<Renderer>(true).Select(renderer => (renderer, renderer.SortingOrder))];
            foreach (var (renderer, _) in ownOrders)
                renderer.SortingOrder = ModelOrder;
        }

        public void ShowWalking(bool walks)
        {
            isWalking = walks;
            obj?.GameObject.GetComponent<Animator>()?.SetBool(WalkParameter, walks);
        }

        /// <summary>Gives the model back to its pool, with its animation and sorting orders restored.</summary>
        public void DropModel()
        {
            if (isWalking)
                ShowWalking(false);
            foreach (var (renderer, order) in ownOrders)
                renderer.SortingOrder = order;
            GameObjectUtil.DisposeGameObject(obj?.GameObject);
            ownOrders = [];
            obj = null;
            request = null;
        }
    }

    sealed class TeamData : ModelData
    {
        public bool isCur;

        /// <summary>The team's current step, then those that wait.</summary>
        public readonly List<TeamMove> steps = [];
    }
}
