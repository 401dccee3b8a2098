/*
 * Holds int constants, not an enum; a unit record whose type is unset reads as a hero, 0.
 */
namespace kq.model;

public static class eUnitType
{
    public const int UNITTYPE_HERO = 0;
    public const int UNITTYPE_NPC = 1;
    public const int UNTTTYPE_NPC_HELPER = 2;
}
