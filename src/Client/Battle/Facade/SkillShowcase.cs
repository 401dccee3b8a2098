namespace kq.BattleScene;

/// <summary>
/// One run of the stage on which a hero presents a skill. The pointer is switched off meanwhile, so the run must end whatever happens:
/// also when the stage or the hero cannot be had, or when the panel that holds the stage is closed.
/// </summary>
sealed class SkillShowcase(Action? onLoaded, Action? onEnd)
{
    GameObject? eventSystem;

    /// <summary>The stage's object while it is shown; otherwise null.</summary>
    public GameObject? Stage { get; private set; }
    public bool IsOver { get; private set; }

    public void Start(string roleModel, int skillId, Vector3 position, Transform? parent)
    {
        eventSystem = GameObject.Find("EventSystem");
        eventSystem?.SetActive(false);
        ModelManager.GetInst().LoadModel("effect/E_skillshow", Layers.Default, OnStageLoaded);

        void OnStageLoaded(EngineObject? loaded, object?[]? param)
        {
            var stage = loaded as GameObject;
            bool parentGone = parent is not null && parent == null;
            if (IsOver || parentGone || stage?.GetComponent<SkillShowSceneMono>() is not { } show)
            {
                GameObjectUtil.DisposeGameObject(stage);
                End();
                return;
            }
            Stage = stage;
            stage.AddComponent<StageWatch>().Gone = End;
            stage.Transform.SetParent(parent, false);
            stage.Transform.LocalPosition = position;
            show.CreateRole(roleModel, skillId, () => Play(show), End);
        }
    }

    /// <summary>Ends the run without telling the scripts.</summary>
    public void Abandon()
    {
        CleanUp();
        ScriptCallback.Drop(onEnd);
    }

    void Play(SkillShowSceneMono show)
    {
        onLoaded?.Invoke();
        show.Play(End);
    }

    /// <summary>Ends the run and tells the scripts. The callback comes last, because it may start the next showcase.</summary>
    void End()
    {
        if (IsOver)
            return;
        CleanUp();
        onEnd?.Invoke();
    }

    void CleanUp()
    {
        IsOver = true;
        ScriptCallback.Drop(onLoaded);
        eventSystem?.SetActive(true);
        eventSystem = null;
        EngineObject.Destroy(Stage);
        Stage = null;
    }

    internal sealed class StageWatch : Component
    {
        public Action? Gone;

        protected override void OnDestroyed() => Gone?.Invoke();

        /// <summary>Sent to all objects below a panel when the panel goes back to its pool.</summary>
        [Callable]
        public void OnDespawn() => Gone?.Invoke();
    }
}
