using kq.model;

namespace kq;

// Buffs: their icons, effects and looks. The hero keeps what is active; a buff may bring another model, and with it another controller.
public partial class RoleCtrl
{
    const string SHEEP = "w_yang_skin";
    const string ICE_BREAK = "kq_bingkuai_posui";
    const string SEE_THROUGH = "Custom/TextureAlpha";

    /// <summary>The trigger of buff effect rows whose word does not appear when the buff is added.</summary>
    const int NO_WORD_ON_ADD = 1;

    /// <summary>Returns the row of a buff; logs an error and returns null when there is none.</summary>
    public static BuffConfig? FindBuffRow(int buffID)
    {
        var row = ConfigAsset.Instance.GetById<BuffConfig>(buffID);
        if (row == null)
            LoggerHelper.Error($"BuffConfig has no row {buffID}");
        return row;
    }

    /// <summary>Returns the effect row of a buff that names exactly one; otherwise null.</summary>
    public static BuffEffectConfig? SoleEffectRow(BuffConfig buff) => EffectRow(buff.buffeffect);

    /// <summary>Adding a buff again only raises its count; deleting it lowers the count, and ends its effects at once.</summary>
    public void ChangeBuff(BuffData buffData, BuffDealType dealType, int effectLayer)
    {
        if (FindBuffRow(buffData.m_nBuffID) is not { } row)
            return;
        var entry = parent.curBuffIconList.Find(icon => icon.buffId == buffData.m_nBuffID);
        switch (dealType)
        {
            case BuffDealType.add:
                AddIcon(buffData, entry, EffectRows(row));
                StartBuff(buffData, row, effectLayer);
                break;
            case BuffDealType.update when entry != null:
                entry.mark = buffData.m_overlayCount;
                if (entry.mark > 1)
                    ShowWords(EffectRows(row));
                UpdateBuffIcons();
                break;
            case BuffDealType.delete:
                if (entry != null && --entry.mark <= 0)
                    parent.curBuffIconList.Remove(entry);
                UpdateBuffIcons();
                RemoveBuff(buffData.m_nBuffID);
                break;
        }
    }

    /// <summary>Ends the effects and looks of an active buff; its icon stays.</summary>
    public void RemoveBuff(int buffID)
    {
        if (!parent.m_mapBuffData.Remove(buffID, out var buff))
            return;
        RemoveEffectsOf(buff);
        if (FindBuffRow(buffID) is { } row && SoleEffectRow(row) is { } look)
            PlayOnBone(look.effbuffdisappear, look.delay2 / 1000f);
        if (buff.Has(BuffMecType.BUFFMEC_DIZZINESS))
            Release();
        if (buff.Has(BuffMecType.BUFFMEC_ICEBOUND) && !HasBuffMechanic(BuffMecType.BUFFMEC_ICEBOUND))
            BreakIce();
        if (buff.Has(BuffMecType.BUFFMEC_HIDE))
            roleRender.RevertShader();
        if (buff.Has(BuffMecType.BUFFMEC_SORCERY))
            parent.ChangeModel(parent.cfg.model);
    }

    public void RemoveAllBuffs()
    {
        List<BuffData> buffs = [.. parent.m_mapBuffData.Values];
        parent.m_mapBuffData.Clear();
        buffs.ForEach(RemoveEffectsOf);
        parent.curBuffIconList.RemoveAll(icon => buffs.Exists(buff => buff.m_nBuffID == icon.buffId));
        UpdateBuffIcons();
        if (Had(BuffMecType.BUFFMEC_DIZZINESS))
        {
            StopAnimation(eRoleAnimaState.STUN);
            Release();
        }
        if (Had(BuffMecType.BUFFMEC_ICEBOUND))
            BreakIce();
        if (Had(BuffMecType.BUFFMEC_HIDE))
            roleRender.RevertShader();
        if (Had(BuffMecType.BUFFMEC_SORCERY))
            parent.ChangeModel(parent.cfg.model);

        bool Had(BuffMecType mechanic) => buffs.Exists(buff => buff.Has(mechanic));
    }

    /// <summary>
    /// Shows the effects and looks of the active buffs, since they went with the former model or with the hero's life.
    /// </summary>
    internal void ShowActiveBuffs()
    {
        foreach (var buff in parent.m_mapBuffData.Values)
        {
            RemoveEffectsOf(buff);
            if (FindBuffRow(buff.m_nBuffID) is { } row)
                PlayEffects(buff, row, GameObject.Layer);
        }
        ShowSeeThrough();
    }

    /// <summary>Applies the see-through shader if a buff hides the hero, also to weapons that came after the buff.</summary>
    internal void ShowSeeThrough()
    {
        if (HasBuffMechanic(BuffMecType.BUFFMEC_HIDE))
            roleRender.ReplaceShader(SEE_THROUGH);
    }

    static BuffEffectConfig? EffectRow(string? id) =>
        int.TryParse(id, out int number) ? ConfigAsset.Instance.GetById<BuffEffectConfig>(number) : null;

    static BuffEffectConfig[] EffectRows(BuffConfig buff) =>
        [.. (buff.buffeffect ?? "").Split(',').Select(EffectRow).OfType<BuffEffectConfig>()];

    static EffectConfig? FindEffect(string? id) => string.IsNullOrEmpty(id) ? null : ConfigAsset.Instance.GetById<EffectConfig>(id);

    static void RemoveEffectsOf(BuffData buff) => Array.ForEach(buff.m_nEffectIndex ?? [], EffectManager.GetInst().RemoveEffect);

    /// <summary>
    /// Hides icons and effects as the hero dies: the scripts may end its buffs late. Ice breaks for good, and the other buffs show again if the
    /// hero rises with them.
    /// </summary>
    void HideBuffs()
    {
        setHeadBuffIconShow(false);
        foreach (var buff in parent.m_mapBuffData.Values.ToArray())
        {
            RemoveEffectsOf(buff);
            if (!buff.Has(BuffMecType.BUFFMEC_ICEBOUND))
                continue;
            parent.curBuffIconList.RemoveAll(icon => icon.buffId == buff.m_nBuffID);
            RemoveBuff(buff.m_nBuffID);
        }
        UpdateBuffIcons();
    }

    void AddIcon(BuffData buff, BuffIconData? entry, BuffEffectConfig[] looks)
    {
        if (entry != null)
        {
            entry.mark++;
            entry.overlayerCount = buff.m_overlayCount;
        }
        else if (looks.Length > 0)
        {
            var icons = Array.ConvertAll(looks, look => look.uibuffid);
            parent.curBuffIconList.Add(
                new BuffIconData
                {
                    buffId = buff.m_nBuffID,
                    buffIcon = icons,
                    mark = 1,
                    overlayerCount = 1,
                }
            );
            setHeadBuffIconShow(true);
        }
        UpdateBuffIcons();
    }

    /// <summary>Makes a buff active, with its effects and looks. A buff without effect rows never becomes active.</summary>
    void StartBuff(BuffData buff, BuffConfig row, int effectLayer)
    {
        var looks = EffectRows(row);
        if (looks.Length == 0 || !parent.m_mapBuffData.TryAdd(buff.m_nBuffID, buff))
            return;
        PlayEffects(buff, row, effectLayer);
        ShowWords(looks.Where(look => look.trigger != NO_WORD_ON_ADD));
        if (buff.Has(BuffMecType.BUFFMEC_ICEBOUND))
            parent.triggerPauseAnim = true;
        if (buff.Has(BuffMecType.BUFFMEC_HIDE))
            roleRender.ReplaceShader(SEE_THROUGH);
        if (buff.Has(BuffMecType.BUFFMEC_SORCERY))
            parent.ChangeModel(SHEEP);
    }

    /// <summary>Plays a buff's effects, but none on the dead: a blow may kill its target before it brings the buff.</summary>
    void PlayEffects(BuffData buff, BuffConfig row, int layer)
    {
        if (parent.isDead)
            return;
        buff.m_nEffectIndex = Array.ConvertAll(EffectRows(row), Play);

        int Play(BuffEffectConfig look)
        {
            if (FindEffect(look.effbuff) is not { } effect)
                return EffectManager.INVALID_EFFECT_ID;
            int handle = EffectManager
                .GetInst()
                .CreateEffect2(effect.id, parent, default, uinfo.unitID, FOR_GOOD, look.delay / 1000f, layer, param: [row]);
            parent.SaveEffect(handle);
            return handle;
        }
    }

    /// <summary>
    /// Shows the words of the effect rows. A word is a floating text with an empty string: the picture of its font row shows the word.
    /// </summary>
    void ShowWords(IEnumerable<BuffEffectConfig> looks)
    {
        foreach (var look in looks.Where(look => look.fightwordid != 0))
            AddUnitPopText(look.fightwordid, "");
    }

    /// <summary>Plays an effect for its row's life time. An id without a row plays nothing.</summary>
    void PlayOnBone(string? effectID, float delay)
    {
        if (FindEffect(effectID) is not { } effect)
            return;
        var bone = parent.GetBone(effect.bind);
        EffectManager
            .GetInst()
            .CreateEffect(effect.id, bone, default, ownID: (int)uinfo.unitID, delayTime: delay, layer: LayerConst.DEFAULT);
    }

    void BreakIce()
    {
        PlayOnBone(ICE_BREAK, 0);
        Release();
    }

    /// <summary>Lets the hero go on and cancels a pending pause, unless another buff still freezes it.</summary>
    void Release()
    {
        if (HasBuffMechanic(BuffMecType.BUFFMEC_ICEBOUND))
            return;
        parent.triggerPauseAnim = false;
        parent.stance.Freeze(false);
        parent.stance.Stop(false);
    }
}
