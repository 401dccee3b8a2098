/*
 * Passes a hit's outcome, as ids, a result code and ten unsigned parameters, to an implementer
 * that is given its battle scene separately.
 */
using kq.battlescene;

namespace kq.skill;

/// <summary>Turns the outcome of a hit into floating texts.</summary>
public interface ISkillResultHandler
{
    IBattleScene Scene { set; }

    void OnSkillResult(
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
    );
}
