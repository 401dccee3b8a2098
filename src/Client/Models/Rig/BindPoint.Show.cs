using kq.evt;

// A single model presents its skills outside a battle: with the effects of the skill table, or in show mode with hand-made effect sets.
public partial class BindPoint
{
    const float RESET_SECONDS = 5;
    const float APPROACH_SECONDS = 1;
    const int NO_SKILL = -1;

    /// <summary>
    /// The effect sets: one for each skill, then one for the attack, then one for the relax clip. Show mode is on while the list is not
    /// null.
    /// </summary>
    public List<skillinfo>? skilleffects;

    /// <summary>True while a presentation is running; further ones are ignored.</summary>
    bool skilling;

    /// <summary>True when the model has left <see cref="oldpos"/> to approach a target.</summary>
    bool runing;
    Vector3 oldpos;

    /// <summary>Creates the start effects of a skill, for the skill camera, and plays its voice line.</summary>
    [Callable]
    public void ShowEffectFx(int skillId) => ShowStartEffects(skillId, Layers.SkillCam, Transform.Forward);

    /// <summary>Does what <see cref="ShowEffectFx"/> does, but on the model's own layer and without turning the effects.</summary>
    [Callable]
    public void ShowRelaxEffect(int skillId) => ShowStartEffects(skillId, GameObject.Layer, Vector3.Zero);

    /// <summary>
    /// Plays the relax clip, with the effects of a skill when its id is above 0. The rig is busy for the length of the clip.
    /// </summary>
    [Callable]
    public void PlayRelax(int skillId)
    {
        if (skilling)
            return;
        FireAndStand(RELAX);
        if (skillId > 0)
            ShowRelaxEffect(skillId);
        skilling = GameObject.ActiveInHierarchy && relaxDuration > 0;
        if (skilling)
            StartTask(EndRelax());
    }

    /// <summary>Switches show mode on, for the rig's life.</summary>
    public void initSkillinfos(List<skillinfo> list)
    {
        skilleffects = list;
        foreach (var set in list)
            set.otherWeaponCount = weapon_others?.Length ?? 0;
    }

    [Callable]
    public void attack_Show(int index)
    {
        FireAttack(index);
        PlayEffect(AttackSet);
    }

    [Callable]
    public void skill_Show(int index)
    {
        FireSkill(index);
        PlayEffect(SkillSet(index));
    }

    [Callable]
    public void relax_Show()
    {
        RelaxOrAttack();
        PlayEffect(RelaxSet);
    }

    /// <summary>Plays a skill, counted from 1, after the approach that its set asks for.</summary>
    [Callable]
    public void playSkill(int index) => Present(SkillSet(index), "skill", index);

    [Callable]
    public void playAttack() => Present(AttackSet, "attack", NO_SKILL);

    /// <summary>Plays the relax. When its set asks for an approach, the model attacks after the approach instead.</summary>
    [Callable]
    public void playRelax() => Present(RelaxSet, RELAX, NO_SKILL);

    /// <summary>Shows an effect object and starts all that moves below it.</summary>
    [Callable]
    public void PlayOnceEffect(GameObject effect)
    {
        effect.SetActive(true);
        ParticleAndAnimation.PlayParticles(effect);
        ParticleAndAnimation.BeginDelays(effect);
        ParticleAndAnimation.PlayClips(effect);
        ParticleAndAnimation.RestartAnimators(effect);
    }

    bool InShowMode => skilleffects != null;
    List<skillinfo> Sets => skilleffects ?? throw new InvalidOperationException($"'{Name}' has no effect sets: call initSkillinfos first");
    skillinfo AttackSet => Sets[^2];
    skillinfo RelaxSet => Sets[^1];

    skillinfo SkillSet(int index) => Sets[index - 1];

    void ShowStartEffects(int skillId, int layer, Vector3 dir)
    {
        if (ConfigAsset.Instance.GetById<SkillShowConfig>(skillId) is not { } show)
            return;
        foreach (var (i, effectID) in (show.start ?? []).Index())
        {
            if (ConfigAsset.Instance.GetById<EffectConfig>(effectID) is not { } effect)
                continue;
            if (show.startTarget == null || i >= show.startTarget.Length)
                throw new InvalidDataException($"SkillShowConfig {skillId}: startTarget has no entry for {effectID}");
            float delay = (show.startDelay ?? []).ElementAtOrDefault(i) / 1000f;
            foreach (var anchor in AnchorsOf(effect.bind))
                EffectManager
                    .GetInst()
                    .CreateEffect1(effectID, show.startTarget[i], anchor, Transform.Position, dir, delayTime: delay, layer: layer);
        }
        if (!string.IsNullOrEmpty(show.skillvoice))
            Messenger.Broadcast(AudioEventType.PLAY_SOUND, show.skillvoice, 0f);
    }

    IEnumerable<Transform> AnchorsOf(string bind) =>
        CodeOf(bind) is OTHER_WEAPONS or OTHER_WEAPON_EFFECTS ? (getOtherWeapon(bind) ?? []).Select(OrRoot) : [showPos(bind)];

    IEnumerator EndRelax()
    {
        yield return Wait.Seconds(relaxDuration);
        skilling = false;
    }

    /// <summary>
    /// Plays a state, after the approach that the set asks for. An approach without a target starts nothing, and leaves the rig free.
    /// </summary>
    void Present(skillinfo set, string state, int skillIndex)
    {
        if (skilling)
            return;
        if (set.attackPos == SkillAttackPos.self)
        {
            skilling = true;
            changeState(state, skillIndex == NO_SKILL ? 1 : skillIndex);
        }
        else if (set.ApproachTarget is { } target && target != null)
        {
            skilling = true;
            Approach(target.Transform, skillIndex);
        }
    }

    /// <summary>Walks to one unit short of the target. Model and target are taken to have the same parent.</summary>
    void Approach(Transform target, int skillIndex)
    {
        runing = true;
        oldpos = Transform.LocalPosition;
        var way = target.LocalPosition - oldpos;
        var direction = way == Vector3.Zero ? way : Vector3.Normalize(way);
        Tween.MoveLocal(Transform, target.LocalPosition - direction, APPROACH_SECONDS).Ease(Ease.OutQuart).OnComplete(moveEnd);
        walk();

        void moveEnd()
        {
            walk();
            if (skillIndex == NO_SKILL)
                changeState("attack", 1);
            else
                changeState("skill", skillIndex);
        }
    }

    /// <summary>Ends the presentation after a wait; at once for a hidden model, which runs no tasks.</summary>
    void ResetLater()
    {
        if (GameObject.ActiveInHierarchy)
            StartTask(WaitAndReset());
        else
            EndPresentation();

        IEnumerator WaitAndReset()
        {
            yield return Wait.Seconds(RESET_SECONDS);
            EndPresentation();
        }
    }

    void EndPresentation()
    {
        if (runing)
            Transform.LocalPosition = oldpos;
        runing = false;
        skilling = false;
    }

    void PlayEffect(skillinfo set)
    {
        PlayOn(null, set.startSkill_install);
        PlayOn(set.SkillTarget, set.skill_install, set.StaysInWorld);
        PlayOn(weapon_effect_left, set.leftWeaponEffect_install);
        PlayOn(weapon_effect_right, set.rightWeaponEffect_install);
        foreach (var (i, point) in (weapon_effect_others ?? []).Index())
            PlayOn(point, set.otherWeaponEffect(i));
    }

    void PlayOn(GameObject? point, GameObject? effect, bool stayInWorld = false)
    {
        if (effect == null)
            return;
        effect.Transform.AttachTo(OrRoot(point));
        if (stayInWorld)
        {
            effect.Transform.SetParent(null, true);
            effect.Transform.LocalScale = Vector3.One;
        }
        PlayOnceEffect(effect);
    }
}
