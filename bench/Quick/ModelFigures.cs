/*
 * Measures pooled models, effects and animated figures on the built sample content. InGame wraps
 * most figures: it empties the world, starts the services, measures and stops them again.
 * LiveEffects and PanelEffects prepare a scene and return Frames, so the caller can choose between
 * time and bytes. ModelPictures starts the services itself, because they must come up inside the
 * window that LoadedFrame opens.
 */
using System.Numerics;
using ContentBuilder;
using Engine;
using kq.config;
using kq.res;
using kq.ui.ext;
using SQLiteWrapper;
using uiext;

namespace Bench.Quick;

/// <summary>
/// The model pool, the effect manager and the animators, with the sample content's own figures and effects. Only the model pictures are
/// drawn.
/// </summary>
internal static class ModelFigures
{
    private const float Frame = 1 / 30f;
    private const int WarmUp = 1500;

    public static readonly Figure[] All =
    [
        new("a pooled figure of 40 objects out and back", 18, "µs", () => InGame(OutAndBack) / 1000),
        new("frame with 300 live effects", 0.3, "ms", () => InGame(() => Figure.Nanoseconds(LiveEffects(), WarmUp)) / 1e6),
        new("  allocated by it", 0, "B", () => InGame(() => Figure.Bytes(LiveEffects()))),
        new("frame with 100 animated figures", 0.2, "ms", () => InGame(AnimatedFigures) / 1e6),
        new("frame with 100 effects on panel elements", 0.05, "ms", () => InGame(() => Figure.Nanoseconds(PanelEffects(), WarmUp)) / 1e6),
        new("own work of a frame with 12 model pictures", 0.6, "ms", ModelPictures, IsCold: true),
    ];

    private static Reading OutAndBack()
    {
        GameObject figure = Load("role/lin_ze");
        // Pads the figure with empty joints until it has 40 transforms, its own root and inactive
        // ones included.
        while (figure.GetComponentsInChildren<Transform>(true).Length < 40)
            new GameObject("joint").Transform.SetParent(figure.Transform, false);
        // Gives the padded figure back before timing, so the loop below can take it from the pool.
        GameObjectUtil.DisposeGameObject(figure);
        return Figure.Nanoseconds(
            n =>
            {
                // The callback returns each copy at once, so copies do not pile up. Being static,
                // it captures nothing and adds no closure to the cost.
                for (int i = 0; i < n; i++)
                    ModelManager.GetInst().LoadRole("lin_ze", 0, static (copy, _) => GameObjectUtil.DisposeGameObject((GameObject)copy!));
            },
            WarmUp
        );
    }

    /// <summary>Starts 300 endless effects of two and three particle systems; half of them are held on the ground.</summary>
    private static Action<int> LiveEffects()
    {
        string[] ids = ["fx_buff", "ui_boss_guangquan"];
        // Loads and returns each effect once, so the first load is not part of what is measured.
        foreach (string id in ids)
            GameObjectUtil.DisposeGameObject(Load("effect/" + id));
        // Alternates the two effects, 150 of each, placed one unit apart along x.
        for (int i = 0; i < 300; i++)
            EffectManager.GetInst().CreateEffect(ids[i % 2], null, new Vector3(i, 0, 0));
        // Ten seconds of world time let the effects settle before the caller measures.
        Frames(300);
        return Frames;
    }

    private static Reading AnimatedFigures()
    {
        // Even and odd figures get opposite arguments, so 50 of each are on screen.
        for (int i = 0; i < 100; i++)
            Load("role/lin_ze").GetComponent<BindPoint>()!.towalk(i % 2 == 0);
        return Figure.Nanoseconds(Frames, WarmUp);
    }

    /// <summary>Starts 100 effects on a panel: half of them are children of their elements, the others hang on followers.</summary>
    private static Action<int> PanelEffects()
    {
        const string Effect = "effect/E_UI_twinkle";
        var panel = Panel();
        var layer = panel.GameObject.AddComponent<UIEffectLayer>();
        GameObjectUtil.DisposeGameObject(Load(Effect));
        for (int i = 0; i < 100; i++)
        {
            var element = GameObject.NewElement("element", panel);
            // Even elements carry the effect directly; odd ones get a stub from the layer, which
            // the effect hangs on instead.
            var target = i % 2 == 0 ? element : layer.AddStub(element, Vector3.Zero, Vector3.One, Quaternion.Identity);
            layer.Add(Effect, target, Vector3.Zero, Vector3.One, Quaternion.Identity);
        }
        Frames(300);
        return Frames;
    }

    private static Reading ModelPictures()
    {
        Figure.EmptyWorld();
        // The window is open while this action runs and closed when OwnTime returns, so the
        // services start within it and stop after it.
        Reading reading = LoadedFrame.OwnTime(() =>
        {
            StartServices();
            var panel = Panel();
            GameObjectUtil.DisposeGameObject(Load("role/lin_ze"));
            for (int i = 0; i < 12; i++)
            {
                var picture = GameObject.NewElement("picture", panel).AddComponent<ModelImage>();
                picture.GameObject.Rect!.SizeDelta = new(300, 400);
                // Set before Show, which needs to know the template. Show must have filled target
                // by the time it returns, as the weapon is attached right after.
                picture.rootTemplate = "prefab/common/modelslot";
                picture.Show("role/lin_ze");
                picture.target!.GetComponent<BindPoint>()!.LoadWeaps("glaive");
            }
        });
        StopServices();
        return reading;
    }

    private static Transform Panel() => GameObject.NewElement("panel").AddComponent<Canvas>().Transform;

    private static void Frames(int count)
    {
        for (int i = 0; i < count; i++)
        {
            // The effect manager is updated by hand before each step, so a measured frame contains
            // both.
            EffectManager.GetInst().Update();
            World.Step(Frame);
        }
    }

    internal static GameObject Load(string path)
    {
        GameObject? model = null;
        // Relies on the callback running before LoadModelNew returns. A later callback, a null or
        // something other than a GameObject leaves model null and ends in the exception.
        ModelManager.GetInst().LoadModelNew(path, 0, 0, (copy, _) => model = copy as GameObject);
        return model ?? throw new FileNotFoundException(path);
    }

    /// <summary>Measures with the asset service and the tables running on the built sample content.</summary>
    public static Reading InGame(Func<Reading> measure)
    {
        Figure.EmptyWorld();
        StartServices();
        Reading reading = measure();
        StopServices();
        return reading;
    }

    private static void StartServices()
    {
        // Set first, because the build below and the database path both go through the persistent
        // folder.
        Folders.Persistent = Path.GetFullPath("artifacts/content");
        new Builder("content").BuildLoose(FileUtilNew.GetPersisitPath());
        LoggerHelper.CurrentLogLevels = LogLevel.ERROR;
        // Keeps an interface that is already set, so repeated starts do not replace it.
        SQLiteBase.sqliteInterface ??= new SqliteInterface();
        // The database is part of the content, so it can be opened only after the build.
        ConfigAsset.Instance.Open(FileUtilNew.GetPersisitPath() + "/data.db");
        AssetLoader2.debugRes = true;
        int manifests = 0;
        // Listens before the loader is added, so that neither of the two awaited announcements is
        // lost.
        Messenger.AddListener<string>(AssetLoader2.LOAD_MANIFEST_READY, _ => manifests++);
        new GameObject("gameroot").AddComponent<AssetLoader2>();
        while (manifests < 2)
            World.Step(Frame);
    }

    private static void StopServices()
    {
        // Clears the scene, then resets the static switch that StartServices turned on, so later
        // figures start with it off.
        Figure.EmptyWorld();
        AssetLoader2.debugRes = false;
    }
}
