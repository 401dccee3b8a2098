/// <summary>On the model of a siege machine: passes the event of its attack clip on to the script.</summary>
[LuaVisible]
public class F2MachineCtrl : Component
{
    public F2Machine? parent;

    [Callable]
    public void onAttack() => parent?.Tell("AttackDone");

    /// <summary>A script may give the model back by itself: the machine must not do so again.</summary>
    [Callable, LuaHidden]
    public void OnDespawn()
    {
        parent?.body = null;
        parent?.ctrl = null;
        parent = null;
    }
}
