/*
 * Holds plain int constants, which compare with the int in a scene's start data without a cast.
 * The values have gaps: 11 is absent, and BOSS (12) and SHOW (10002) lie above MAX (10), so a
 * range check against MAX leaves both out.
 */
namespace kq.model;

/// <summary>The kinds of battle of <see cref="SceneInfo.tp"/>.</summary>
public static class eCallBattleType
{
    public const int CALLBATTLETYPE_INVALID = 0;
    public const int CALLBATTLETYPE_COMPAIN = 1;
    public const int CALLBATTLETYPE_UNIONSTATUETRIAL = 2;
    public const int CALLBATTLETYPE_ARENA = 3;
    public const int CALLBATTLETYPE_ROBBERY = 4;
    public const int CALLBATTLETYPE_CRUSADE = 5;
    public const int CALLBATTLETYPE_FRIENDSOULSTONE = 6;
    public const int CALLBATTLETYPE_ETERANLISLAND = 7;
    public const int CALLBATTLETYPE_FORT = 8;
    public const int CALLBATTLETYPE_NEWCOMER = 9;
    public const int CALLBATTLETYPE_MAX = 10;
    public const int CALLBATTLETYPE_BOSS = 12;
    public const int CALLBATTLETYPE_SHOW = 10002;
}
