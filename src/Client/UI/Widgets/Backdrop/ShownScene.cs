using System.Globalization;

/// <summary>What the scripts say lies behind the panels.</summary>
/// <param name="View">The scene view; null in a hero battle, and for a kind of place that has no view.</param>
readonly record struct ShownScene(SceneKind? View, bool IsHeroBattle)
{
    /// <summary>The scene's camera; null when the view has registered none.</summary>
    public Camera? Camera
    {
        get
        {
            if (IsHeroBattle)
                return CameraCtrl.main != null ? CameraCtrl.main : null;
            return View is { } view ? SceneCameras.Of(view) : null;
        }
    }

    /// <summary>
    /// Asks the scripts for the scene. Returns null when they don't say, or fail.
    /// </summary>
    public static ShownScene? AskScripts()
    {
        try
        {
            return LuaManager.Instance?.CallFunction("UIController.getcurScene") is { Length: >= 4 } answer ? Read(answer) : null;
        }
        catch (Exception e)
        {
            LuaManager.LogFailure(e);
            return null;
        }
    }

    /// <summary>Reads the scripts' answer: the kind of place, then a flag for the hero battle and two for the siege.</summary>
    static ShownScene Read(object?[] answer)
    {
        int kind = Convert.ToInt32(answer[0], CultureInfo.InvariantCulture);
        LoggerHelper.Debug($"cur scene {kind} bat1 {Flag(1)} bat2 {Flag(2)} bat22 {Flag(3)}");
        if (Flag(1))
            return new ShownScene(null, true);
        return new ShownScene(Flag(2) || Flag(3) ? SceneKind.Siege : ViewOf(kind), false);

        bool Flag(int index) => Convert.ToBoolean(answer[index], CultureInfo.InvariantCulture);
    }

    static SceneKind? ViewOf(int kind) =>
        kind switch
        {
            1 => SceneKind.MainCity,
            2 => SceneKind.Town,
            3 or 5 or 6 => SceneKind.WorldMap,
            4 => SceneKind.Campaign,
            7 or 8 => SceneKind.Exploration,
            _ => null,
        };
}
