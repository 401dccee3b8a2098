using System.Globalization;
using kq;

/// <summary>
/// Sends heroes along the paths of the table <see cref="HeroMovePosConfig"/>. No hero and no path is used twice at a time.
/// </summary>
public sealed class HeroStrolls
{
    const float ModelScale = 1.5f;

    /// <summary>The speed on the first leg, which has no length.</summary>
    const float StartSpeed = 0.1f;

    readonly List<Stroll> strolls = [];

    /// <summary>
    /// Lets one of the heroes stroll along one of the paths, both picked at random; false when all heroes or all paths are in use. The
    /// model becomes a child of the stage, and is handed to the callback when it sets out.
    /// </summary>
    public bool Start(Transform stage, int[] heroIds, Action<GameObject>? started = null)
    {
        strolls.RemoveAll(stroll => stroll.Holder == null);
        var paths = ConfigAsset.Instance.GetAll<HeroMovePosConfig>();
        if (
            PickFree(heroIds.Length, stroll => stroll.HeroIndex) is not { } heroIndex
            || PickFree(paths.Count, stroll => stroll.PathIndex) is not { } pathIndex
        )
            return false;
        if (ConfigAsset.Instance.GetById<HeroConfig>(heroIds[heroIndex]) is not { } hero)
        {
            LoggerHelper.Error($"hero {heroIds[heroIndex]} cannot stroll: HeroConfig has no such row");
            return false;
        }
        if (PointsOf(paths[pathIndex]) is not { } points)
            return false;
        var stroll = new Stroll(heroIndex, pathIndex) { Holder = stage.GameObject };
        strolls.Add(stroll);
        ModelManager.GetInst().LoadRole(hero.model, stage.GameObject.Layer, (model, _) => OnModel(model as GameObject));
        return true;

        void OnModel(GameObject? model)
        {
            if (model == null || stage == null)
            {
                strolls.Remove(stroll);
                GameObjectUtil.DisposeGameObject(model);
                return;
            }
            stroll.Holder = model;
            model.Transform.AttachTo(stage);
            model.Transform.Position = points[0];
            model.Transform.LocalScale = new Vector3(hero.proportion * ModelScale);
            model.GetComponent<BindPoint>()?.LoadWeaps(hero.weapon);
            model.AddComponent<HomeRoleMoveCtrl>().MoveToPos(heroIndex, pathIndex, points, model.Transform, StartSpeed);
            started?.Invoke(model);
        }
    }

    /// <summary>Frees the hero and the path of a stroll that has ended, so that both may be picked again.</summary>
    public void Free(int heroIndex, int pathIndex) =>
        strolls.RemoveAll(stroll => stroll.HeroIndex == heroIndex && stroll.PathIndex == pathIndex);

    int? PickFree(int count, Func<Stroll, int> indexOf)
    {
        int[] free = [.. Enumerable.Range(0, count).Except(strolls.Select(indexOf))];
        return free.Length > 0 ? free[Rng.Range(0, free.Length)] : null;
    }

    /// <summary>Parses a path like "0_0_5,3_0_8". Returns null and logs one error for any other text.</summary>
    static List<Vector3>? PointsOf(HeroMovePosConfig row)
    {
        var points = new List<Vector3>();
        foreach (string point in row.path.Split(','))
        {
            if (point.Split('_').Select(Number).ToArray() is not [{ } x, { } y, { } z])
            {
                LoggerHelper.Error($"HeroMovePosConfig {row.id}: \"{point}\" is no point x_y_z");
                return null;
            }
            points.Add(new Vector3(x, y, z));
        }
        return points;

        static float? Number(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out float number) ? number : null;
    }

    sealed record Stroll(int HeroIndex, int PathIndex)
    {
        /// <summary>
        /// The hero's model, or the stage while the model loads. When this object dies with its scene, the stroll ends without an event.
        /// </summary>
        public required GameObject Holder { get; set; }
    }
}
