/*
 * Tells the two sides of a battle apart; a default value means SELF, which is zero.
 */
namespace kq.model;

public enum battleSide
{
    SELF,
    ENEMY,
}
