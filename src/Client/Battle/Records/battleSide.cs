/*
 * Counts the sides from 0, while unit ids carry 1 or 2: id 513 >> 8 is 2, yet ENEMY is 1.
 */
namespace kq.model;

[LuaVisible("battleSide")]
public enum battleSide
{
    SELF,
    ENEMY,
}
