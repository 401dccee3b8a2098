/// <summary>
/// A reference to a pooled model that expires when the model is given back. A pooled model outlives its owner, so code that loads something
/// to attach to the model notes the use first and checks <see cref="IsOver"/> when the load arrives.
/// </summary>
public readonly struct ModelUse
{
    readonly GameObject model;
    readonly PoolGameObject? pooled;
    readonly int number;

    public ModelUse(GameObject model)
    {
        this.model = model;
        pooled = model.GetComponent<PoolGameObject>();
        number = pooled?.uses ?? 0;
    }

    /// <summary>True when the model was destroyed or given back since the use began, whether or not somebody else has it now.</summary>
    public bool IsOver => model == null || (pooled != null && (pooled.disposed || pooled.uses != number));

    /// <summary>The model, while the use lasts.</summary>
    public GameObject? Model => IsOver ? null : model;

    /// <summary>Disposes the model, unless the use is over.</summary>
    public void GiveBack() => GameObjectUtil.DisposeGameObject(Model);
}
