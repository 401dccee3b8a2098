namespace uiext;

/// <summary>The effects inside one model picture, each following a panel element. An element has one effect at most.</summary>
[LuaVisible("SubModelImage")]
public sealed class SubModelImage(Transform trans, int layer, Vector3 orig, RectTransform targetImg) : IEffectContainer
{
    static uint seq;

    readonly PanelEffects items = new();

    /// <summary>The render layer of the slot.</summary>
    public int layer { get; } = layer;

    /// <summary>The world position that the picture's lower left corner had when this object was created.</summary>
    public Vector3 orig { get; } = orig;

    /// <summary>Returns the effect's id.</summary>
    /// <param name="dest">The slot's camera.</param>
    /// <param name="onload">Gets the target, the effect's object and <paramref name="prefabId"/>.</param>
    public uint Add(
        string prefab,
        GameObject target,
        Camera? dest,
        Vector3 offset,
        Vector3 scale,
        Quaternion rot,
        LuaFunctionRef? onload,
        string? prefabId
    )
    {
        items.RemoveOrphans();
        items.Remove(items.Find(other => other.Target == target));
        target.GetOrAdd<UIEffectTarget>(); // added now, so that the target hears of a dialog that opens during the load
        var item = new PanelEffect(++seq, prefab, target, new(Vector3.Zero, scale, rot), onload);
        items.Load(item, prefab, Layers.UIEmbededEffect, onLoad);
        return item.Id;

        void onLoad(GameObject effect)
        {
            item.Hold(effect);
            item.Placement.PutUnder(trans, effect);
            var follower = UIEffectFollow.Attach(effect, target, offset, this);
            follower.dest = dest;
            follower.targetImg = targetImg;
            follower.Follow();
            LoggerHelper.Debug($"onLoad:{effect.InstanceId}");
            onload.Report(target, effect, prefabId);
        }
    }

    public void RemoveByInstanceId(int instanceId)
    {
        LoggerHelper.Debug($"RemoveByInstanceId:{instanceId}");
        items.RemoveByInstanceId(instanceId);
    }

    public void Clear() => items.Clear();
}
