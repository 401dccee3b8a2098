using kq.siege;

/// <summary>A siege machine of the attacker. A machine takes no orders: its script gets the model and plays it.</summary>
[LuaVisible]
public class F2Machine : SiegeUnit
{
    public Transform? body;
    public F2MachineCtrl? ctrl;

    public override Transform? Body => body != null ? body : null;

    /// <summary>Returns the former model to its pool and takes this one; null leaves the machine without a model.</summary>
    public void SetBody(GameObject? obj)
    {
        if (obj != null && obj.Transform == body)
            return;
        ctrl?.parent = null;
        ctrl = null;
        GameObjectUtil.DisposeGameObject(Body?.GameObject);
        body = null;
        if (obj == null)
            return;
        body = obj.Transform;
        ctrl = obj.GetOrAdd<F2MachineCtrl>();
        ctrl.parent = this;
        obj.SetActive(true);
        HandOver("SetTransform", body);
    }

    public override void Dispose()
    {
        unitInfo = null;
        SetBody(null);
    }
}
