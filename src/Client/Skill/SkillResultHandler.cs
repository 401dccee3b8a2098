using kq.battlescene;

namespace kq.skill;

public class SkillResultHandler : ISkillResultHandler
{
    public IBattleScene Scene { private get; set; }

    public void OnSkillResult(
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
    ) => NotBuilt.Log();
}
