/*
 * Declares a class without members of its own, so its instances differ only by reference.
 */
namespace kq.battlescene;

public class t_BattleUnit_Client;
