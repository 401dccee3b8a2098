/// <summary>Called when an effect is shown; <paramref name="obj"/> is the effect's container.</summary>
public delegate void EffectPlayCallback(GameObject obj, int effectIndex, object?[] param);

/// <summary>Called when the life time of an effect has ended; not for an effect that is removed before.</summary>
public delegate void EffectPlayOverCallback(object?[] param);
