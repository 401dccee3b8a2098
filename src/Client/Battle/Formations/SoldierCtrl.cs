namespace kq;

/// <summary>One soldier of a formation.</summary>
public partial class SoldierCtrl : Component
{
    public Transform? showPos(string name) => NotBuilt.Answer<Transform?>();

    /// <summary>An effect to make when the soldier next strikes.</summary>
    /// <param name="request">Effect id, position type, anchor, point, direction, owner, life, delay, layer, acting unit.</param>
    /// <param name="made">Gets the acting unit and the effect's handle.</param>
    public void OnEffectCache(object?[] request, Action<uint, int>? made) => NotBuilt.Log();
}
