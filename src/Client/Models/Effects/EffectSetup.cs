/// <summary>Sets up the loaded copy of an effect's template inside the effect's container.</summary>
static class EffectSetup
{
    const int MECHANISMS = 5;
    const int RAISES_ATTRIBUTE = 1;
    const int LOWERS_ATTRIBUTE = 2;

    /// <summary>The texture offset from one icon of the icon sheet to the next.</summary>
    const float ICON_STEP = 0.028f;

    public static void InScene(EffectItem item, GameObject copy)
    {
        item.Hold(copy);
        item.scaleUitl = EffectScaler.Create(copy, item.m_obj.Transform.LossyScale.X, false);
        if (item.m_obj.Transform.Parent?.GameObject.GetComponentsInChildren<SpriteRenderer>() is { Length: > 0 } sprites)
            DrawAbove(copy, Math.Max(0, sprites.Max(sprite => sprite.SortingOrder)));
        if (item.m_arrayParam is [BuffConfig buff, ..])
            ShowStateIcon(copy, item.m_effectCfg.id, buff);
    }

    public static void OnMap(EffectItem item, GameObject copy, float scale, int sortingOrder, float speed, Vector3 angles)
    {
        bool firstUse = copy.GetComponent<ParticleAndAnimation>() == null;
        if (firstUse && speed != 1)
            foreach (var particles in copy.GetComponentsInChildren<ParticleSystem>(includeInactive: true))
                particles.PlaybackSpeed = speed;
        if (sortingOrder != 0)
            DrawAbove(copy, sortingOrder);
        item.Hold(copy);
        copy.Transform.LocalEulerAngles = angles;
        if (scale == 1)
            return;
        // scale directly: if the effect were removed before it is shown, a waiting ParticleScaler would scale the copy's next effect
        EngineObject.DestroyImmediate(copy.GetComponent<ParticleScaler>());
        copy.Transform.LocalScale = new Vector3(scale);
    }

    static void DrawAbove(GameObject copy, int order)
    {
        var depth = copy.GetOrAdd<UIDepth>();
        depth.isUI = false;
        depth.order = order + 1;
        // not by the component itself, which leaves out the parts that an EffectDelay shows later
        foreach (var renderer in copy.GetComponentsInChildren<Renderer>(includeInactive: true))
            renderer.SortingOrder = depth.order;
    }

    /// <summary>Lets the second particle system of the two state effects show the icon of the attribute that the buff changes.</summary>
    static void ShowStateIcon(GameObject copy, string effectID, BuffConfig buff)
    {
        int? wanted = effectID switch
        {
            "Buff_zhuangtai" => RAISES_ATTRIBUTE,
            "Debuff_zhuangtai" => LOWERS_ATTRIBUTE,
            _ => null,
        };
        if (wanted == null || copy.GetComponentsInChildren<ParticleSystem>(includeInactive: true) is not [_, var icons, ..])
            return;
        for (int i = 1; i <= MECHANISMS; i++)
        {
            if (buff.mec(i) is not [int kind, int attributeId, ..] || kind != wanted)
                continue;
            var attribute = ConfigAsset.Instance.GetById<AttributeConfig>(attributeId);
            int icon = (kind == RAISES_ATTRIBUTE ? attribute?.buffid : attribute?.debuffid) ?? 0;
            icons.SheetFrame = (int)(icon * ICON_STEP * icons.SheetColumns * icons.SheetRows);
        }
    }
}
