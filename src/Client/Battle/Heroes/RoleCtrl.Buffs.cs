using kq.model;

namespace kq;

// Buffs: their icons, effects and looks.
public partial class RoleCtrl
{
    public void ChangeBuff(BuffData buffData, BuffDealType dealType, int effectLayer) => NotBuilt.Log();

    public void RemoveBuff(int buffID) => NotBuilt.Log();

    public void RemoveAllBuffs() => NotBuilt.Log();
}
