/// <summary>Takes the clip events of a soldier model that is only on show, and does nothing with them.</summary>
[LuaVisible]
public class F2SoldierTempCtrl : Component
{
    [Callable]
    public void onAttack(int index) { }

    [Callable]
    public void onStartAttack() { }

    [Callable]
    public void onBillet(int index) { }

    [Callable]
    public void onSkill() { }
}
