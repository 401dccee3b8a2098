/// <summary>Passes the event of a siege machine's attack clip from the model on to the script.</summary>
[LuaVisible]
public class F2MachineCtrl : Component
{
    public F2Machine? parent;

    [Callable]
    public void onAttack() => parent?.Tell("AttackDone");

    /// <summary>
    /// Unlinks the machine from its model. A script may return the model to its pool, and the machine must not do so again.
    /// </summary>
    [Callable, LuaHidden]
    public void OnDespawn()
    {
        parent?.body = null;
        parent?.ctrl = null;
        parent = null;
    }
}
