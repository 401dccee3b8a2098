/*
 * Gives the scripts of a siege one static class to call, which passes nearly all the work on.
 * Calls about units, shots and effects go to the current battle manager, cell colours to the map,
 * clock values to CombatTime, and logs and recordings are compressed and broadcast as server
 * commands. It keeps just the two manager references and the twelve facing rotations, and Reset
 * puts all of these back. Some entry points catch and log what goes wrong; from the others an
 * exception reaches the calling script.
 */
using System.Text;
using kq.skill;

/// <summary>
/// How the scripts of a siege, which hold its rules, tell the host what to show. Calls for units are dropped while no siege map is
/// loaded. Ids are the scripts' own; times are seconds unless said otherwise. Main thread.
/// </summary>
[LuaVisible]
public static class F2Util
{
    /// <summary>
    /// The bound for both the range check in SetDirectionVector3 and the loop in Reset. RotationOf
    /// has to offer a field for each number up to it.
    /// </summary>
    const int Hours = 12;

    /// <summary>
    /// Static initialisers run in textual order, so this field and the next must stay above the
    /// Rotation fields. Further down, those would start from a default vector instead.
    /// </summary>
    static readonly Vector3 FirstRotation = new(-7, -60, 10);
    /// <summary>
    /// Only hour 12 starts from this value. Reset repeats that split, so a change to the starting
    /// values of the fields has to be made there too.
    /// </summary>
    static readonly Vector3 FirstRotationUp = new(-45, 0, 0);

    // map and battle are set when a map has been loaded, and equal null once its scene is gone
    public static Fight2MapManager? mapManager;
    public static F2BattleManager? battleManager;

    // the Euler angles of a soldier who faces that clock hour
    public static Vector3 Rotation_1 = FirstRotation;
    public static Vector3 Rotation_2 = FirstRotation;
    public static Vector3 Rotation_3 = FirstRotation;
    public static Vector3 Rotation_4 = FirstRotation;
    public static Vector3 Rotation_5 = FirstRotation;
    public static Vector3 Rotation_6 = FirstRotation;
    public static Vector3 Rotation_7 = FirstRotation;
    public static Vector3 Rotation_8 = FirstRotation;
    public static Vector3 Rotation_9 = FirstRotation;
    public static Vector3 Rotation_10 = FirstRotation;
    public static Vector3 Rotation_11 = FirstRotation;
    public static Vector3 Rotation_12 = FirstRotationUp;

    /// <summary>
    /// The operator ?. tests the bare reference and would still call into a destroyed manager. The
    /// comparison with != notices the destroyed object and turns it into a real null, on which ?.
    /// stops. F2BattleManager and F2BuildUtil have static map fields of their own, which do not
    /// follow this one.
    /// </summary>
    internal static Fight2MapManager? Map => mapManager != null ? mapManager : null;

    static F2BattleManager? Battle => battleManager != null ? battleManager : null;

    /// <summary>
    /// Removes the units, ruins and shots, but does not itself null the two references; Reset does
    /// that.
    /// </summary>
    public static void ExitMap() => Battle?.Clear();

    /// <summary>
    /// Does not go through the battle manager, so the time is taken even while no map is loaded.
    /// </summary>
    public static void SyncTime(float animTime, float time, float selfTime) =>
        Guard("SyncTime error:", () => CombatTime.SetTime(animTime, time, selfTime));

    /// <summary>Sets the rotation of a clock hour from 1 to 12; other numbers are ignored.</summary>
    public static void SetDirectionVector3(int direction, Vector3 value)
    {
        // RotationOf answers every number outside 1 to 11 with the field of hour 12. Without this
        // check a direction of 0 or 13 would overwrite Rotation_12.
        if (direction is >= 1 and <= Hours)
            RotationOf(direction) = value;
    }

    // Units

    public static void AddSoldier(int gid, LuaTableRef unitTable) =>
        Guard("Fight2: AddSoldier error:", () => Battle?.CreateOneSoldier(gid, unitTable));

    /// <summary>
    /// The guard covers what runs during this call: reading the record, asking for the model and
    /// occupying the cells, where an offset that is not a number makes int.Parse throw. Set-up for
    /// a model that arrives later runs outside it.
    /// </summary>
    public static void AddBuilding(int gid, LuaTableRef unitTable, string resname, int sortingOrder) =>
        Guard("Fight2: AddBuilding error:", () => Battle?.CreateOneBuilding(gid, unitTable, resname, sortingOrder));

    /// <summary>
    /// Machines are kept in a list and not by id, so a second one with the same gid stands beside
    /// the first. A second soldier or building under a registered id is turned away.
    /// </summary>
    public static void AddMachine(int gid, LuaTableRef unitTable, string resname, int sortingOrder) =>
        Guard("Fight2: AddMachine error:", () => Battle?.CreateOneMachine(gid, unitTable, resname, sortingOrder));

    /// <summary>
    /// The position is used as given, with no conversion from a cell, and also makes up the
    /// object's name; the manager does not use the gid.
    /// </summary>
    public static void AddWasteBuilding(int gid, string resname, Vector3 worldPos, int sortingOrder) =>
        Battle?.AddWasteBuilding(gid, resname, worldPos, sortingOrder);

    /// <summary>
    /// The tree is entered twice: on the map as a picture at worldX and worldY, and in F2BuildUtil
    /// under cell x, y, which keeps soldiers off that cell.
    /// </summary>
    public static void AddTree(int gid, int id, int layer, int x, int y, int length, string? spriteName, float worldX, float worldY) =>
        Battle?.AddTree(gid, id, layer, x, y, length, spriteName, worldX, worldY);

    /// <summary>
    /// A soldier whose model is still loading is not registered yet, so the new record is dropped
    /// and the soldier appears with the one from AddSoldier. The table is disposed in either case.
    /// </summary>
    public static void ChangeSoldier(int gid, LuaTableRef unitTable) =>
        Guard("Fight2: ChangeSoldier error:", () => Battle?.ChangeSoldier(gid, unitTable));

    /// <summary>
    /// New coordinates in the record do not move the building, since its occupied cells are still
    /// those from AddBuilding. Removing and adding it again does.
    /// </summary>
    public static void ChangeBuilding(int gid, LuaTableRef unitTable) =>
        Guard("Fight2: ChangeBuilding error:", () => Battle?.ChangeBuilding(gid, unitTable));

    /// <summary>
    /// Also cancels a load that is still under way, so a soldier removed early does not turn up
    /// later.
    /// </summary>
    public static void RemoveSoldier(int gid) => Battle?.DestroySoldierById(gid);

    /// <summary>
    /// Frees the cells even if no model ever arrived. They are freed by writing 0 as their holder,
    /// so a building with gid 0 would not block the half cells it stands on.
    /// </summary>
    public static void RemoveBuilding(int gid) => Battle?.DestroyBuildingById(gid);

    /// <summary>
    /// The object is not registered under any id, so removing units or leaving the map does not
    /// touch it.
    /// </summary>
    public static void AddF2SoldierSrc(Transform? obj) => Battle?.AddF2SoldierSrc(obj);

    // Movement and pauses

    public static void MoveSoldier(int gid, float x, float y, float tm, bool changedir, bool moveParent) =>
        Battle?.MoveSoldier(gid, x, y, tm, changedir, moveParent);

    public static void StopMove(int gid) => Battle?.StopMove(gid);

    public static void SoldierPause(int gid, bool pause, float time) => Battle?.SoldierPause(gid, pause, time);

    public static void BuildingPause(int gid, bool pause) => Battle?.BuildingPause(gid, pause);

    // Targets and attack spots

    public static void SetSoldierAttackTarget(int soldierGid, int buildingGid) => Battle?.SetSoldierAttackTarget(soldierGid, buildingGid);

    public static void SetSoldierAtkTargetAndMoveToSurroundPos(int soldierGid, int buildingGid, int SurroundMaxSearchNum) =>
        Battle?.SetSoldierAtkTargetAndMoveToSurroundPos(soldierGid, buildingGid, SurroundMaxSearchNum);

    public static void TryToGetAttackPosForTroop(int soldierGid, int buildingGid, int SurroundMaxSearchNum) =>
        Battle?.TryToGetAttackPosForTroop(soldierGid, buildingGid, SurroundMaxSearchNum);

    public static void ClearBuildingSurround(int gid) => Battle?.ClearBuildingSurround(gid);

    public static void RemoveBuildingSurroundByGId(int gid, int soldierGID, int len) =>
        Battle?.RemoveBuildingSurroundByGId(gid, soldierGID, len);

    /// <summary>
    /// The attacker comes first, so the ids stand in the reverse order of SetSoldierAttackTarget.
    /// Both are plain ints, and swapped ones would compile.
    /// </summary>
    public static void SetBuildingAttackTarget(int buildingGid, int soldierGid) => Battle?.SetBuildingAttackTarget(buildingGid, soldierGid);

    // Attack cycles and skills

    public static void SoldierPlayAttack(int gid, float time, float repeatTime) => Battle?.SoldierPlayAttack(gid, time, repeatTime);

    public static void SoldierStopInvoke(int gid) => Battle?.SoldierStopInvoke(gid);

    public static void SoldierUseSkill(int gid, int aniIndex) => Battle?.SoldierUseSkill(gid, aniIndex);

    public static void BuildingPlayAttack(int gid, float time, float repeatTime) => Battle?.BuildingPlayAttack(gid, time, repeatTime);

    public static void BuildingStopInvoke(int gid) => Battle?.BuildingStopInvoke(gid);

    // Projectiles

    /// <summary>Shoots a projectile from a soldier to a building.</summary>
    public static void AddArrowToTakeDamage(
        string path,
        int soldierGid,
        int buildingGid,
        int damage,
        float speed,
        float height,
        string? arriveEffName,
        int actionId,
        string? otherInfo,
        string? EffectPath
    ) => Battle?.AddArrowTakeDamage(path, soldierGid, buildingGid, damage, speed, height, arriveEffName, actionId, otherInfo, EffectPath);

    /// <summary>Shoots a projectile from a building to a soldier.</summary>
    public static void AddArrowToTakeDamage2(
        string path,
        int buildingGid,
        int soldierGid,
        float speed,
        float height,
        int skillGid,
        LuaFunctionRef? luaCallback,
        string? EffectPath
    ) => Battle?.AddArrowTakeDamage2(path, buildingGid, soldierGid, speed, height, skillGid, luaCallback, EffectPath);

    /// <summary>Shoots a projectile from a building to a cell.</summary>
    public static void AddArrowToTakeDamage3(
        string path,
        int buildingGid,
        Vector2 grid,
        float speed,
        float height,
        int skillGid,
        LuaFunctionRef? luaCallback,
        string? EffectPath
    ) => Battle?.AddArrowTakeDamage2(path, buildingGid, grid, speed, height, skillGid, luaCallback, EffectPath);

    /// <summary>Shoots a projectile from point to point.</summary>
    public static void AddArrowToTakeDamage4(
        string path,
        Vector3 startWorldPos,
        Vector3 endWorldPos,
        float speed,
        float height,
        int skillGid,
        LuaFunctionRef? luaCallback,
        string? EffectPath,
        int randomIndex
    ) => Battle?.AddArrowTakeDamage4(path, startWorldPos, endWorldPos, speed, height, skillGid, luaCallback, EffectPath, randomIndex);

    // Hit points, looks and effects

    public static void BuildingHPChange(int gid, float curHp, float maxHp)
    {
        // Guard logs a fixed text; this handler is separate because its line also carries the gid.
        try
        {
            Battle?.BuildingHPChange(gid, curHp, maxHp);
        }
        catch (Exception e)
        {
            LogHitPointFailure(gid, e);
        }
    }

    public static void SoldierHPChange(int gid, float curHp, float maxHp)
    {
        try
        {
            Battle?.SoldierHPChange(gid, curHp, maxHp);
        }
        catch (Exception e)
        {
            LogHitPointFailure(gid, e);
        }
    }

    public static void SetSoldierBuffIcon(int gid, string spriteName, bool show) => Battle?.SetSoldierBuffIcon(gid, spriteName, show);

    public static void ChangeSoldierAniState(int gid, int state) => Battle?.ChangeSoldierAniState(gid, state);

    /// <summary>Colours a cell of the lowest layer for <paramref name="time"/> milliseconds; 0 keeps the colour.</summary>
    public static void ShowBuildingAttackGrid(int gid, int gridX, int gridY, uint time, float r, float g, float b, float a) =>
        Map?.setLayerGridsColor(gridX, gridY, r, g, b, a, time, 0);

    /// <summary>
    /// The gid has no influence on the colouring; the cell alone decides what is coloured.
    /// </summary>
    public static void ShowBuildingAttackGrid(int gid, int gridX, int gridY, uint time, Color color) =>
        ShowBuildingAttackGrid(gid, gridX, gridY, time, color.R, color.G, color.B, color.A);

    /// <summary>Returns the effect's handle; 0 for none.</summary>
    public static int PlayEffect(
        string effectName,
        int targetId,
        int targetType,
        int ownId,
        Vector3 pos,
        float liveTime,
        float delayTime,
        Vector3 worldUp,
        float scale,
        int sortingOrder,
        bool alphaDispose,
        Vector3 forceAngle
    ) =>
        Battle?.PlayEffect(
            effectName,
            targetId,
            targetType,
            ownId,
            pos,
            liveTime,
            delayTime,
            worldUp,
            scale,
            sortingOrder,
            alphaDispose,
            forceAngle
        ) ?? EffectManager.INVALID_EFFECT_ID;

    public static void RemoveEffect(int index) => Battle?.RemoveEffect(index);

    // For the server

    /// <summary>Sends the log of a battle's actions, for the server to check. The message's size stays 0.</summary>
    public static void GetData(uint batttleId, byte[] bytes) =>
        Send(new stBattle2ActionListUserCmd { battleId = batttleId, data = ZlibUtil.Compress(bytes) });

    /// <summary>Sends the recording of a battle, for the server to keep.</summary>
    public static void SendVideoData(ulong videoId, uint tempId, uint expireTime, uint limitNum, uint vType, string info)
    {
        // The size sent below is the length after compression, not that of the text. Nothing is
        // caught here, so a null text throws to the caller.
        byte[] data = ZlibUtil.Compress(Encoding.UTF8.GetBytes(info))!;
        Send(
            new stClientVideoData
            {
                videoID = videoId,
                videoTempid = tempId,
                vtype = vType,
                expireTime = expireTime,
                numLimit = limitNum,
                data = data,
                size = (uint)data.Length,
            }
        );
    }

    /// <summary>
    /// Bytes that are not valid UTF-8 become replacement characters instead of throwing, so the
    /// text may not turn back into the same bytes. A null array throws.
    /// </summary>
    public static string Bytes2String(byte[] arr) => Encoding.UTF8.GetString(arr);

    // the next four methods do nothing; scripts still call them

    public static void EnterMap() { }

    public static void SoldierToTroop(int gid, float x, float y) { }

    public static void PlayAni_Soldier(int gid, string? name, bool isLoop, bool isYoYo) { }

    public static void PlayAni_Building(int gid, string? name, bool isLoop, bool isYoYo) { }

    /// <summary>
    /// Returns the field itself and not its value, so callers can assign through it: RotationOf(3)
    /// = v changes Rotation_3.
    /// </summary>
    internal static ref Vector3 RotationOf(int hour)
    {
        switch (hour)
        {
            case 1:
                return ref Rotation_1;
            case 2:
                return ref Rotation_2;
            case 3:
                return ref Rotation_3;
            case 4:
                return ref Rotation_4;
            case 5:
                return ref Rotation_5;
            case 6:
                return ref Rotation_6;
            case 7:
                return ref Rotation_7;
            case 8:
                return ref Rotation_8;
            case 9:
                return ref Rotation_9;
            case 10:
                return ref Rotation_10;
            case 11:
                return ref Rotation_11;
            // Takes hour 12 and every number without a case, so a caller that writes must check
            // the range first.
            default:
                return ref Rotation_12;
        }
    }

    /// <summary>
    /// Call ExitMap before this if a battle is still running: once battleManager is null, ExitMap
    /// finds no battle and clears nothing.
    /// </summary>
    internal static void Reset()
    {
        mapManager = null;
        battleManager = null;
        for (int hour = 1; hour <= Hours; hour++)
            RotationOf(hour) = hour == Hours ? FirstRotationUp : FirstRotation;
    }

    /// <summary>
    /// Needs no battle or map, so data can still be sent after the siege is left. Both commands are
    /// passed on under the static type BaseCmd.
    /// </summary>
    static void Send(BaseCmd command) => Messenger.Broadcast(ServerEventType.SEND_CMD, command);

    /// <summary>
    /// Runs the operation at once and logs the prefix with the full exception. The script's call
    /// then returns normally, and whatever the operation did before it threw stays done.
    /// </summary>
    static void Guard(string failure, Action operation)
    {
        try
        {
            operation();
        }
        catch (Exception e)
        {
            LoggerHelper.Error(failure + e, true);
        }
    }

    /// <summary>
    /// Serves soldiers and buildings alike, so the number in the line may be the gid of either.
    /// </summary>
    static void LogHitPointFailure(int gid, Exception e) => LoggerHelper.Error($"Fight2: battle manger error:{e}   buildingId:{gid}", true);
}
