namespace kq.skill;

/// <summary>
/// The clocks of a battle, in seconds. The scripts start, pause and set them; they advance with the scaled frame time, times
/// <see cref="speed"/>. Main thread only.
/// </summary>
[LuaVisible("CombatTime")]
public static class CombatTime
{
    [LuaHidden]
    public static float speed = 1;

    static GameObject? timeroot;
    static bool started;
    static bool pause;
    static bool battling;
    static bool mainSkill;
    static bool superMainSkill;

    /// <summary>The combat clock: it stands while a main or super skill plays.</summary>
    [LuaHidden]
    public static float time { get; private set; }

    /// <summary>The self clock: runs on during a main or super skill, and snaps back to <see cref="time"/> afterwards.</summary>
    [LuaHidden]
    public static float selfTime { get; private set; }

    /// <summary>The animation clock: runs from <see cref="Start"/> on, also between fights.</summary>
    [LuaHidden]
    public static float animTime { get; private set; }

    /// <summary>How far the self clock ran ahead during the last main or super skill.</summary>
    public static float backTime { get; private set; }

    /// <summary>The battle's time scale as last set. The value changes no clock by itself.</summary>
    public static float scale { get; set; } = 1;

    [LuaHidden]
    public static void Init()
    {
        if (timeroot == null)
        {
            timeroot = new GameObject("timeroot");
            SceneUtil.AddToNoDestroy(timeroot);
            timeroot.AddComponent<CombatTimeRunner>();
        }
        speed = 1;
        scale = 1;
    }

    public static void Start()
    {
        SetTime(0, 0, 0);
        started = true;
        pause = mainSkill = superMainSkill = battling = false;
        scale = 1;
    }

    public static void PauseCombat(bool pause) => CombatTime.pause = pause;

    public static void OnMainSkill(bool on)
    {
        mainSkill = on;
        if (!on)
            backTime = selfTime - time;
    }

    public static void OnSuperMainSkill(bool on)
    {
        superMainSkill = on;
        if (!on)
            backTime = selfTime - time;
    }

    /// <summary>The combat clock and the self clock advance only during the fight proper.</summary>
    public static void OnBattling(bool on) => battling = on;

    public static void SetTime(float animTime, float time, float selfTime)
    {
        CombatTime.animTime = animTime;
        CombatTime.time = time;
        CombatTime.selfTime = selfTime;
    }

    [LuaHidden]
    public static void Update(float deltaTime, float unscaledDeltaTime)
    {
        if (pause || !started)
            return;
        float step = speed * deltaTime;
        animTime += step;
        if (!battling)
            return;
        if (mainSkill || superMainSkill)
            selfTime += step;
        else
            selfTime = time += step;
    }

    /// <summary>Puts the clocks back into their state before <see cref="Init"/>.</summary>
    internal static void Reset()
    {
        Start();
        started = false;
        backTime = 0;
        speed = 1;
        EngineObject.DestroyImmediate(timeroot);
        timeroot = null;
    }
}
