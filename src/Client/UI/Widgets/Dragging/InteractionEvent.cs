/// <summary>Lets the player turn a hero model in a panel by dragging. A double tap plays its win animation.</summary>
public class InteractionEvent : Component
{
    const string WinParameter = "win";
    const string IdleState = "idle";

    /// <summary>The normalized time from which the win animation counts as started, so that its parameter can be cleared.</summary>
    const float WinUnderWay = 0.01f;

    /// <summary>The turning speed, in degrees per second for each pixel dragged.</summary>
    [Authored]
    public int mSpeed = 10;

    Camera? camera;
    Animator? animator;

    /// <summary>Whether the current press began on the model.</summary>
    bool isDown;
    bool isPlayAnim;
    float lastPointerX;

    /// <summary>The pointer's motion that turned the model last; the same motion again does not turn it.</summary>
    float lastMotion;

    /// <summary>Sets the camera for hit tests. Without one, the camera that draws the model's layer is used.</summary>
    [Callable]
    public void SetCamera(Camera? camera) => this.camera = camera;

    protected override void OnStart()
    {
        var body = GameObject.AddComponent<CapsuleCollider>();
        body.Center = new Vector3(0, 0.56f, 0);
        body.Radius = 0.56f;
        body.Height = 1.4f;
        animator = GetComponent<Animator>();
    }

    protected override void OnUpdate()
    {
        if (Input.MouseDown(0))
            Press();
        else if (Input.MouseUp(0))
            isDown = false;
        if (isDown)
            Turn();
        if (isPlayAnim)
            AwaitWin();
    }

    void Press()
    {
        isDown = IsPointerOnModel();
        lastPointerX = Input.MousePosition.X;
        if (!isDown || DebugGui.ClickCount != 2 || animator == null)
            return;
        isPlayAnim = true;
        animator.SetBool(WinParameter, true);
    }

    void Turn()
    {
        float motion = Input.MousePosition.X - lastPointerX;
        lastPointerX = Input.MousePosition.X;
        if (motion == 0 || motion == lastMotion)
            return;
        lastMotion = motion;
        Transform.Rotate(new Vector3(0, -motion * mSpeed * Time.Delta, 0));
    }

    /// <summary>
    /// Clears the win parameter once the animation is under way. The animator's own transitions lead back to the idle state.
    /// </summary>
    void AwaitWin()
    {
        var state = animator!.CurrentState();
        if (state.IsName(IdleState) || state.NormalizedTime <= WinUnderWay)
            return;
        isPlayAnim = false;
        animator.SetBool(WinParameter, false);
    }

    bool IsPointerOnModel()
    {
        var camera = this.camera != null ? this.camera : FollowCameras.Drawing(GameObject);
        return camera != null
            && Physics.Raycast(camera.ScreenToRay(Input.MousePosition), out var hit)
            && hit.GameObject!.Name.StartsWith(ConstantDatas.HERO_MODEL_NAME, StringComparison.Ordinal);
    }
}
