using kq.ui.ext;

namespace uiext;

/// <summary>One effect on a panel element, from the request to its removal.</summary>
sealed class PanelEffect(uint id, string prefab, GameObject target, Placement placement, LuaFunctionRef? onload)
{
    public const int ABOVE = 1;
    public const int BELOW = 2;

    /// <summary>How far an effect stands in front of its element.</summary>
    const float LIFT = 50;

    ModelUse use;
    EffectScaler? scaleUitl;
    int? sort;

    public uint Id => id;
    public GameObject Target => target;
    public LuaFunctionRef? OnLoad => onload;
    public EffectStatus Status { get; private set; }
    public Placement Placement { get; set; } = placement;

    /// <summary>The element that the effect is drawn directly above or below.</summary>
    public GameObject? UpLayer { get; init; }
    public int UpOrDown { get; init; } = BELOW;

    /// <summary>True when the effect's renderers keep their sorting orders among each other.</summary>
    public bool HasEffectOrder { get; init; }

    /// <summary>
    /// The effect's object; null while it loads, and once it has been destroyed or has gone back to the pool with its element.
    /// </summary>
    public GameObject? Object => use.Model;

    /// <summary>True when the effect's element or object is gone, and nobody has removed the effect.</summary>
    public bool IsOrphan => target == null || (Status == EffectStatus.NORMAL && use.IsOver);

    /// <summary>The loaded object, kept so that <see cref="Delete"/> can take it off the lists of the up-layer element's canvas.</summary>
    GameObject? Arrived { get; set; }

    /// <summary>Notes the panel's highest order, once: elements that are lifted later do not raise this effect.</summary>
    public void FindSort()
    {
        if (Panel is { } panel)
            sort ??= PanelSorting.HighestOrder(panel);
    }

    /// <summary>Takes the object over and leaves it where it is.</summary>
    public void Hold(GameObject effect)
    {
        Status = EffectStatus.NORMAL;
        Arrived = effect;
        use = new ModelUse(effect);
    }

    /// <summary>Takes the object over and hangs it on the element.</summary>
    public void Place(GameObject effect)
    {
        Hold(effect);
        effect.Name = TemplatePath.Last(prefab);
        (Placement with { Position = Placement.Position - LIFT * Vector3.UnitZ }).PutUnder(target.Transform, effect);
        if (Placement.Scale != Vector3.One)
            scaleUitl = EffectScaler.Create(effect, Placement.Scale.X, false);
    }

    /// <summary>Sorts the placed object above its panel. Returns the up-layer element's canvas, when it has such an element.</summary>
    public UICanvas? Sort(GameObject effect)
    {
        FindSort();
        var canvas = PanelSorting.CanvasOf(target.Transform);
        int sortingLayer = canvas?.SortingLayer ?? 0;
        if (HasEffectOrder)
            GameObjectUtil.ChangeObjSorting2(effect, sort ?? 0, sortingLayer);
        else
            GameObjectUtil.ChangeObjSorting(effect, (sort ?? 0) + 1, sortingLayer);
        return UpLayer != null ? Lift(UpLayer, effect) : null;
    }

    /// <summary>Gives back the object and releases the callback. An object that is still loading is no longer wanted.</summary>
    public void Delete()
    {
        Status = EffectStatus.DELETED;
        if (Arrived is not null && UpLayer != null)
            UpLayer.GetComponent<UICanvas>()?.claen(Arrived);
        Arrived = null;
        if (!use.IsOver)
            scaleUitl?.Despawn();
        use.GiveBack();
        onload?.Dispose();
    }

    bool IsInUpLayer => UpLayer != null && target.Transform.IsChildOf(UpLayer.Transform);

    /// <summary>
    /// The canvas that the effect is sorted by. An up-layer element around the target does not count: it would rise with each of its effects.
    /// </summary>
    Canvas? Panel => PanelSorting.CanvasOf(IsInUpLayer ? UpLayer!.Transform.Parent : target.Transform);

    UICanvas Lift(GameObject element, GameObject effect)
    {
        var lifted = UICanvas.ForEffects(element);
        if (UpOrDown == ABOVE)
            lifted.AddUp(effect);
        else if (UpOrDown == BELOW)
            lifted.AddDown(effect);
        lifted.LiftAbove(Panel?.SortingOrder ?? 0, keepsPlace: IsInUpLayer);
        return lifted;
    }
}
