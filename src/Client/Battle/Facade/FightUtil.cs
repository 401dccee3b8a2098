using System.Runtime.CompilerServices;
using kq.battlescene;
using kq.model;
using kq.skill;

namespace kq.BattleScene;

/// <summary>
/// The scripts' one way into the hero battle; the class adds no rule of its own. Entries that need the scene do nothing without one. A
/// guarded entry throws nothing: a failure is logged with the entry's name. Script tables are released after the call, script functions
/// after they have been called. Main thread only.
/// </summary>
[LuaVisible("FightUtil")]
public static partial class FightUtil
{
    /// <summary>The running battle.</summary>
    public static IBattleScene? curScene;

    // only scripts use these two fields
    public static stSkillResultUserCmd cmd = new();
    public static readonly Dictionary<string, List<LuaTableRef>> cacheDic = [];

    // start, pause and end

    /// <param name="tp">One of <see cref="kq.model.eCallBattleType"/>.</param>
    public static void StartScene(int tp, int dupID, int mapID, int compainID, int chapterID, int battleID)
    {
        var info = new CampaignSceneInfo
        {
            tp = tp,
            dupID = dupID,
            sceneId = mapID,
            compainID = compainID,
            chapterID = chapterID,
            battleID = battleID,
        };
        Guard(() => Messenger.Broadcast(SceneEventType.START_SCENE, info));
    }

    public static void LoadScene(string sceneName) => Messenger.Broadcast(BattleSceneLoader.GOTO, sceneName);

    public static void QuitScene(bool b) => OnScene(scene => scene.QuitScene(b));

    public static void OnBattlePause(bool pause) => OnScene(scene => scene.OnBattlePause(pause));

    public static void OnMainSkill(bool on, int unitID) => OnScene(scene => scene.OnMainSkill(on, unitID));

    public static void OnSuperMainSkill(bool on) => OnScene(scene => scene.OnSuperMainSkill(on));

    /// <summary>Resumes the effects and heroes that a main skill has paused. The effects resume even without a scene.</summary>
    public static void EndMainSkillPause() =>
        Guard(() =>
        {
            EffectManager.GetInst().OnMainSkill(false, null);
            curScene?.PauseOnMainSkill(false);
        });

    public static void OnBattleStageChange(int stage, int change) =>
        OnScene(scene => scene.OnBattleStageChange(stage, change), $"OnBattleStageChange stage:{stage} change:{change}");

    public static void ShowWin() => OnScene(scene => scene.ShowWin());

    // time

    public static void SyncTime(float animTime, float time, float selfTime) => CombatTime.SetTime(animTime, time, selfTime);

    /// <summary>Sets the speed of the whole battle, through the game's time scale.</summary>
    public static void SetScale(float scale) => Time.Scale = CombatTime.scale = scale;

    /// <summary>Sets the speed of the combat clocks alone.</summary>
    public static void SetSpeed(float speed) => CombatTime.speed = speed;

    // skills

    public static void OnSkillAction(LuaTableRef action) => OnScene(action, static (scene, table) => scene.OnSkillAction(table));

    public static void OnSkillResult(
        uint attackerid,
        uint targetid,
        int skillid,
        int result,
        uint param0,
        uint param1,
        uint param2,
        uint param3,
        uint param4,
        uint param5,
        uint param6,
        uint param7,
        uint param8,
        uint param9
    ) =>
        OnScene(scene =>
            scene.OnSkillResult(
                attackerid,
                targetid,
                skillid,
                result,
                param0,
                param1,
                param2,
                param3,
                param4,
                param5,
                param6,
                param7,
                param8,
                param9
            )
        );

    public static void OnStartBullet(
        int tpid,
        uint attackerID,
        uint startID,
        uint targetID,
        int skillid,
        int bulletid,
        int bulletidx,
        float tm,
        Vector3 endPos
    ) => OnScene(scene => scene.OnStartBullet(tpid, attackerID, startID, targetID, skillid, bulletid, bulletidx, tm, endPos));

    public static void OnEndBullet(int bulletidx) => OnScene(scene => scene.OnEndBullet(bulletidx));

    /// <summary>Always returns 0: the scripts decide themselves whether a main skill can be released.</summary>
    public static int CanReleaseMainSkill(int unitID) => 0;

    public static int CanReleaseSuperMainSkill(int unitID) => 0;

    // resources

    /// <param name="res">Comma-separated model paths.</param>
    public static void PreloadRes(string? res) => OnScene(_ => ModelManager.GetInst().PreloadRes(res));

    public static void PreloadAudioRes(string? res) => OnScene(_ => ModelManager.GetInst().PreloadAudio(res));

    /// <summary>
    /// Returns the paths of a hero's weapons, as "left|right". A hero with a divine skill carries the weapons of its avatar.
    /// </summary>
    public static string? WeaponNames(int heroId, t_Hero? hero)
    {
        string? names = "";
        Guard(() =>
        {
            var row = ConfigAsset.Instance.GetById<HeroConfig>(heroId) ?? throw new KeyNotFoundException($"HeroConfig has no row {heroId}");
            names = hero is { godskillLv: not 0 }
                ? addPathToWeaponName(row.avater, "weapon2/")
                : addPathToWeaponName(row.weapon, "weapon/");
        });
        return names;
    }

    /// <summary>Puts the path before each weapon name of "left|right". Returns "" for more than two names.</summary>
    [LuaHidden]
    public static string? addPathToWeaponName(string? name, string path)
    {
        if (string.IsNullOrEmpty(name))
            return name;
        string[] hands = name.Split('|');
        return hands.Length > 2 ? "" : string.Join('|', hands.Select(hand => path + hand));
    }

    public static int AnimStrToHash(string name) => Animator.StringToHash(name);

    /// <summary>Returns true on every desktop system.</summary>
    public static bool IsWindowsPlatform() => true;

    internal static void Reset()
    {
        curScene = null;
        cmd = new stSkillResultUserCmd();
        cacheDic.Clear();
        isDebug = false;
        showcase?.Abandon();
        showcase = null;
    }

    // the wrappers that run an entry and log its exception instead of throwing it

    static void Guard(Action entry, [CallerMemberName] string label = "")
    {
        try
        {
            entry();
        }
        catch (Exception e)
        {
            LogFailure(label, e);
        }
    }

    static void OnScene(Action<IBattleScene> entry, [CallerMemberName] string label = "")
    {
        try
        {
            if (curScene != null)
                entry(curScene);
        }
        catch (Exception e)
        {
            LogFailure(label, e);
        }
    }

    static void OnScene(LuaTableRef table, Action<IBattleScene, LuaTableRef> entry, [CallerMemberName] string label = "")
    {
        using (table)
            OnScene(scene => entry(scene, table), label);
    }

    static void LogFailure(string label, Exception e) =>
        LoggerHelper.Error(label + " error:" + e + "\n" + LuaHost.DescribeCall(), isShowStack: false);
}
