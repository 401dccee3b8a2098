namespace kq;

/// <summary>Throws a model off the screen: spinning to the edge on its side, and from there past the camera or away from it.</summary>
static class KnockOutFlight
{
    const float STEP_SECONDS = 0.4f;
    const float SPIN_DEGREES = 2000;
    const float RAY_LENGTH = 4000;

    /// <summary>A model whose z is below this value flies away from the camera; any other flies past the camera.</summary>
    const float NEAR_DEPTH = -5;

    /// <summary>Starts the flight. All tweens have the model as their target, so they end when the model is given back.</summary>
    public static void Start(Transform model)
    {
        var from = model.Position;
        bool left = from.X <= 0;
        bool away = from.Z < NEAR_DEPTH;
        float edge = GroundUnder(new Vector2(left ? 0 : Screen.Width, 0)).X + Math.Sign(from.X);
        Tween.RotateLocal(model, new Vector3(0, SPIN_DEGREES, 0), 2 * STEP_SECONDS).Ease(Ease.Linear);
        Tween
            .Move(model, new Vector3(edge, from.Y + 2, from.Z + (away ? 2 : -2)), STEP_SECONDS)
            .Ease(Ease.Linear)
            .OnComplete(() => Leave(model, left, away));
    }

    /// <summary>Stops the flight where the model is, and sets the model's scale.</summary>
    public static void End(Transform model, float scale)
    {
        Tween.KillAll(model);
        model.LocalScale = new Vector3(scale);
    }

    static void Leave(Transform model, bool left, bool away)
    {
        var end = left ? new Vector3(12.33f, 10.8f, -30.42f) : new Vector3(-6.32f, 5.77f, -30.42f);
        Tween.Move(model, away ? end * new Vector3(1, -1, -1) : end, STEP_SECONDS).Ease(Ease.Linear);
        if (away)
            return;
        float scale = model.LocalScale.X;
        Tween.Scale(model, 2 * scale, STEP_SECONDS).Ease(Ease.Linear).OnComplete(() => model.LocalScale = new Vector3(scale));
    }

    /// <summary>Returns the world position under a point of the screen; the origin when nothing lies there.</summary>
    static Vector3 GroundUnder(Vector2 screenPoint)
    {
        if (CameraCtrl.main == null || !Physics.Raycast(CameraCtrl.main.ScreenToRay(screenPoint), out var hit, RAY_LENGTH))
            return default;
        Log.Info("hit t " + hit.GameObject?.Name);
        return hit.Point;
    }
}
