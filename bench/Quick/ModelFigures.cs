using System.Numerics;
using ContentBuilder;
using Engine;
using kq.config;
using kq.res;
using SQLiteWrapper;

namespace Bench.Quick;

/// <summary>The model pool, the effect manager and the animators, with the sample content's own figures and effects. Nothing is drawn.</summary>
internal static class ModelFigures
{
    private const float Frame = 1 / 30f;
    private const int WarmUp = 1500;

    public static readonly Figure[] All =
    [
        new("a pooled figure of 40 objects out and back", 50, "µs", () => InGame(OutAndBack) / 1000),
        new("frame with 300 live effects", 0.3, "ms", () => InGame(() => Figure.Nanoseconds(LiveEffects(), WarmUp)) / 1e6),
        new("  allocated by it", 0, "bytes", () => InGame(() => Allocated(LiveEffects()))),
        new("frame with 100 animated figures", 1.5, "ms", () => InGame(AnimatedFigures) / 1e6),
    ];

    private static Reading OutAndBack()
    {
        GameObject figure = Load("role/lin_ze");
        while (figure.GetComponentsInChildren<Transform>(true).Length < 40)
            new GameObject("joint").Transform.SetParent(figure.Transform, false);
        GameObjectUtil.DisposeGameObject(figure);
        return Figure.Nanoseconds(
            n =>
            {
                for (int i = 0; i < n; i++)
                    ModelManager.GetInst().LoadRole("lin_ze", 0, static (copy, _) => GameObjectUtil.DisposeGameObject((GameObject)copy!));
            },
            WarmUp
        );
    }

    /// <summary>Effects without end, of two and three particle systems; half of them are held on the ground.</summary>
    private static Action<int> LiveEffects()
    {
        string[] ids = ["fx_buff", "ui_boss_guangquan"];
        foreach (string id in ids)
            GameObjectUtil.DisposeGameObject(Load("effect/" + id));
        for (int i = 0; i < 300; i++)
            EffectManager.GetInst().CreateEffect(ids[i % 2], null, new Vector3(i, 0, 0));
        Frames(300);
        return Frames;
    }

    private static Reading AnimatedFigures()
    {
        for (int i = 0; i < 100; i++)
            Load("role/lin_ze").GetComponent<BindPoint>()!.towalk(i % 2 == 0);
        return Figure.Nanoseconds(Frames, WarmUp);
    }

    internal static Reading Allocated(Action<int> frames)
    {
        const int Count = 100;
        long before = GC.GetAllocatedBytesForCurrentThread();
        frames(Count);
        return (double)((GC.GetAllocatedBytesForCurrentThread() - before) / Count);
    }

    private static void Frames(int count)
    {
        for (int i = 0; i < count; i++)
        {
            EffectManager.GetInst().Update();
            World.Step(Frame);
        }
    }

    internal static GameObject Load(string path)
    {
        GameObject? model = null;
        ModelManager.GetInst().LoadModelNew(path, 0, 0, (copy, _) => model = copy as GameObject);
        return model ?? throw new FileNotFoundException(path);
    }

    /// <summary>Measures with the asset service and the tables running on the built sample content.</summary>
    public static Reading InGame(Func<Reading> measure)
    {
        Figure.EmptyWorld();
        Folders.Persistent = Path.GetFullPath("artifacts/content");
        new Builder("content").BuildLoose(FileUtilNew.GetPersisitPath());
        LoggerHelper.CurrentLogLevels = LogLevel.ERROR;
        SQLiteBase.sqliteInterface ??= new SqliteInterface();
        ConfigAsset.Instance.Open(FileUtilNew.GetPersisitPath() + "/data.db");
        AssetLoader2.debugRes = true;
        int manifests = 0;
        Messenger.AddListener<string>(AssetLoader2.LOAD_MANIFEST_READY, _ => manifests++);
        new GameObject("gameroot").AddComponent<AssetLoader2>();
        while (manifests < 2)
            World.Step(Frame);
        Reading reading = measure();
        Figure.EmptyWorld();
        AssetLoader2.debugRes = false;
        return reading;
    }
}
