/*
 * Gives battle scenes a common component base, whose start and teardown do nothing but call
 * NotBuilt.Log unless a subclass overrides them.
 */
using kq.anim;
using kq.model;

namespace kq.battlescene;

public abstract class IBattleScene : Component
{
    public virtual void StartScene(SceneInfo info, IPopTextPlayer popTextPlayer, IDataRepository dataRepo) => NotBuilt.Log();

    public virtual void DestroyAllRoles() => NotBuilt.Log();

    /// <summary>
    /// Returns null whatever the id, and cannot be overridden because it is not virtual.
    /// </summary>
    public IUnitBase? GetUnitById(uint id)
    {
        NotBuilt.Log();
        return null;
    }

    public Role? GetRoleById(uint id)
    {
        NotBuilt.Log();
        return null;
    }
}

public partial class PVEScene : IBattleScene;

public partial class FirstBattlePVEScene : PVEScene;
