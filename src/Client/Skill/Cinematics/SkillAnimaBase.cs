using kq.battlescene;
using kq.evt;

namespace kq.skill;

/// <summary>
/// The life of a skill's cinematic: it waits for its object, plays, and ends once, whatever ends it. At the end everything is restored
/// before the first event goes out. A cinematic that never got its object ends without events. Main thread only.
/// </summary>
public abstract class SkillAnimaBase(ISkillStageHandler m_skillStageHandle)
{
    /// <summary>The game time at which the cinematic ends; 0 while no end is set.</summary>
    public float m_fExitTime { get; private set; }

    /// <summary>True once the cinematic has ended.</summary>
    public bool m_bEnd { get; private set; }

    /// <summary>The cinematic's object, while it plays. A change of scene may have destroyed the object.</summary>
    public GameObject? animaObj { get; private set; }

    /// <summary>The hero inside the cinematic's object, while the cinematic plays.</summary>
    public Transform? mainHeroObj { get; protected set; }

    /// <summary>The cinematic's own copy of the action that began it.</summary>
    protected SkillActionData m_skillAction = new();
    protected uint attackerID;

    /// <summary>The game time of the previous frame.</summary>
    float lastFrame;

    public virtual void Begin(SkillActionData info)
    {
        m_skillAction = info.clone();
        attackerID = m_skillAction.unitid;
        Messenger.AddListener<LuaTableRef?>(BattleEventType.BATTLE_SUPER_SKILL_SKIP_RESULT, OnSkip);
        Messenger.Broadcast(BattleEventType.BATTLE_SKILL_ANIMA_PLAY, false);
    }

    /// <summary>Ends the cinematic when the next frame would be past the exit time.</summary>
    public virtual void Update()
    {
        float nextFrame = Time.Now + (Time.Now - lastFrame);
        lastFrame = Time.Now;
        if (m_fExitTime > 0 && m_fExitTime <= nextFrame)
            End();
    }

    /// <summary>Ends the cinematic if it plays. Does nothing before its object has loaded.</summary>
    public virtual void AnimaPlayOver()
    {
        if (Playing)
            End();
    }

    /// <summary>Ends the cinematic whether or not it plays: at an interruption, a replacement, or the end of the battle.</summary>
    public virtual void SkillStageEnd() => End();

    public bool IsSame(SkillActionData other) => other.unitid == attackerID;

    /// <summary>Returns the first object of that name below the cinematic's hero, depth first.</summary>
    public Transform? FindBone(string name) => mainHeroObj == null ? null : FindBone(mainHeroObj, name);

    protected IBattleScene Scene => m_skillStageHandle.Scene;

    /// <summary>True while the cinematic plays, even when its object was destroyed meanwhile.</summary>
    protected bool Playing => animaObj is not null;

    /// <summary>Sets the exit time and loads the object that the row names. A pooled object arrives inside this call.</summary>
    protected void Schedule(SkillShowConfig show, string folder, int layer)
    {
        m_fExitTime = Time.Now + show.animtime / 1000f;
        lastFrame = Time.Now;
        if (!string.IsNullOrEmpty(show.skillanim))
            ModelManager.GetInst().LoadModel(folder + show.skillanim, layer, (loaded, _) => Arrive(loaded as GameObject));
    }

    /// <summary>The event that tells the battle to hold its heroes (true) and to let them go on (false).</summary>
    protected abstract string ReleaseEvent { get; }

    /// <summary>Sets the loaded object up; <see cref="animaObj"/> is set by now.</summary>
    protected abstract void Play(GameObject obj);

    protected virtual void OnMissingObject() { }

    /// <summary>Undoes all that the cinematic has changed, without sending an event.</summary>
    protected abstract void Restore();

    /// <summary>Sends the events of the end, each guarded by itself.</summary>
    protected abstract void AnnounceEnd();

    protected static void HideBattlePanel() => Messenger.Broadcast(UIEventType.NO_DISPLAY_DIALOG, IBattleScene.BATTLE_PANEL);

    protected static void ShowBattlePanel()
    {
        Messenger.Broadcast(UIEventType.YES_DISPLAY_DIALOG, IBattleScene.BATTLE_PANEL);
        Messenger.Broadcast(UIEventType.SHOW_BATTLE_MAIN_UI_EFFECT);
    }

    static Transform? FindBone(Transform parent, string name)
    {
        foreach (var child in RigSearch.Children(parent))
            if ((child.Name == name ? child : FindBone(child, name)) is { } found)
                return found;
        return null;
    }

    void OnSkip(LuaTableRef? result) => AnimaPlayOver();

    void Arrive(GameObject? obj)
    {
        if (m_bEnd)
        {
            GameObjectUtil.DisposeGameObject(obj);
            return;
        }
        if (obj == null)
        {
            OnMissingObject();
            return;
        }
        Messenger.Broadcast(ReleaseEvent, true);
        if (m_bEnd) // a listener of the event has ended the cinematic
        {
            GameObjectUtil.DisposeGameObject(obj);
            Messenger.Broadcast(ReleaseEvent, false);
            return;
        }
        animaObj = obj;
        obj.SetActive(true);
        Play(obj);
    }

    void End()
    {
        if (m_bEnd)
            return;
        bool played = Playing;
        m_bEnd = true;
        m_fExitTime = 0;
        Messenger.RemoveListener<LuaTableRef?>(BattleEventType.BATTLE_SUPER_SKILL_SKIP_RESULT, OnSkip);
        Restore();
        GameObjectUtil.DisposeGameObject(animaObj);
        animaObj = null;
        mainHeroObj = null;
        if (!played)
        {
            m_skillAction.Dispose();
            return;
        }
        Scene.cameraCtrl?.SetCameraEnable(true);
        Time.Scale = 1;
        AnnounceEnd(); // m_skillAction is not disposed: the scripts may keep it, so its table is left to the garbage collector
    }
}
