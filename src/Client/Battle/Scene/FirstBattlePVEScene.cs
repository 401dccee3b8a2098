using kq.evt;
using kq.model;

namespace kq.battlescene;

/// <summary>The scripted first battle of a new player: heroes join it on the way, and it ends without a word to the server.</summary>
public class FirstBattlePVEScene : PVEScene
{
    const string ENTRANCE_EFFECT = "kq_baihu_tiaoyue";

    /// <summary>The seconds that the scripts get to play their ending.</summary>
    const float ENDING_SECONDS = 3.5f;

    /// <summary>Creates every record as a hero, without waiting for the models.</summary>
    public override void CreateRoles(t_BattleUnit_Client[] units)
    {
        foreach (var unit in units)
            CreateSingleRole(unit, "", 0);
        Messenger.Broadcast(UIEventType.BATTLE_SELF_ROLE_INIT_FIRSTBATTLE, GetRoleListByType(battleSide.SELF));
    }

    public override void QuitScene(string openWindowName)
    {
        if (IsQuitting)
            return;
        IsQuitting = true;
        m_openingWindowName = openWindowName;
        StartTask(PrepareQuitScene());
        LeaveBattleLayer();
    }

    /// <summary>A task: quits after three seconds.</summary>
    public IEnumerator QuitScene()
    {
        yield return Wait.Seconds(3);
        QuitScene("");
        Messenger.Broadcast(BattleEventType.FIRST_BATTLE_END);
    }

    protected override void AddAllListeners()
    {
        base.AddAllListeners();
        Messenger.AddListener<LuaTableRef>(BattleEventType.BATTLE_FIRSTBATTLE_NEWHERO_ADD_PREPARE_BEGIN, OnNewHeroAddPrepareBegin);
        Messenger.AddListener<LuaTableRef>(BattleEventType.BATTLE_FIRSTBATTLE_NEWHERO_ADD, OnNewHeroAdd);
        Messenger.AddListener(BattleEventType.BATTLE_FIRSTBATTLE_END, OnFirstBattleEnd);
    }

    protected override void RemoveAllListeners()
    {
        base.RemoveAllListeners();
        Messenger.RemoveListener<LuaTableRef>(BattleEventType.BATTLE_FIRSTBATTLE_NEWHERO_ADD_PREPARE_BEGIN, OnNewHeroAddPrepareBegin);
        Messenger.RemoveListener<LuaTableRef>(BattleEventType.BATTLE_FIRSTBATTLE_NEWHERO_ADD, OnNewHeroAdd);
        Messenger.RemoveListener(BattleEventType.BATTLE_FIRSTBATTLE_END, OnFirstBattleEnd);
    }

    /// <summary>Plays the entrance effect. When the effect shows, an event tells the scripts, which then send the hero.</summary>
    static void OnNewHeroAddPrepareBegin(LuaTableRef unitTable)
    {
        using var table = unitTable;
        LoggerHelper.Debug("创建出生特效：");
        int npcID = table.ReadInt("npcID");
        EffectManager
            .GetInst()
            .CreateEffect(
                ENTRANCE_EFFECT,
                null,
                Ground.Point(ReadPosition(table) / 1000),
                ownID: npcID,
                playCallback: OnEntranceShown,
                layer: LayerConst.DEFAULT,
                param: [npcID, table.ReadInt("side"), table.ReadInt("index")]
            );
    }

    static void OnEntranceShown(GameObject effect, int handle, object?[] hero)
    {
        LoggerHelper.Debug($"特效播放完毕，创建新角色：{hero[0]}");
        Messenger.Broadcast(BattleEventType.BATTLE_FIRSTBATTLE_NEWHERO_ADD_PREPARE_END, (int)hero[0]!, (int)hero[1]!, (int)hero[2]!);
    }

    /// <summary>Reads "pos", which is a position record or a table with x and y.</summary>
    static Vector2 ReadPosition(LuaTableRef unitTable)
    {
        object? pos = unitTable.Get("pos");
        using var held = pos as LuaRef;
        return pos switch
        {
            t_Pos record => new Vector2(record.x, record.y),
            LuaTableRef table => new Vector2(table.ReadInt("x"), table.ReadInt("y")),
            _ => throw new InvalidCastException("the new hero has no position 'pos'"),
        };
    }

    void OnNewHeroAdd(LuaTableRef unitTable)
    {
        using (unitTable)
            CreateSingleRole(convertUnit(unitTable), "", 0);
    }

    void OnFirstBattleEnd() => QuitScene("");

    IEnumerator PrepareQuitScene()
    {
        Messenger.Broadcast(SceneEventType.SCENE_FIRST_BATTLE_QUIT_BEGIN);
        yield return Wait.Seconds(ENDING_SECONDS);
        Messenger.Broadcast(SceneEventType.SCENE_FIRST_BATTLE_QUIT_END);
        StartTask(IEnumeratorQuit());
        Messenger.Broadcast(BattleEventType.FIRST_BATTLE_END);
    }
}
