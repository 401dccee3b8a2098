/// <summary>An effect is shown; <paramref name="obj"/> is its container.</summary>
public delegate void EffectPlayCallback(GameObject obj, int effectIndex, object?[] param);

/// <summary>The life time of an effect has ended. Not called for one that is removed before.</summary>
public delegate void EffectPlayOverCallback(object?[] param);
