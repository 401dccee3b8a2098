/*
 * Shares one battle scene program-wide through a static field, null until assigned.
 */
using kq.battlescene;

namespace kq.BattleScene;

public static class FightUtil
{
    public static IBattleScene? curScene;
}
