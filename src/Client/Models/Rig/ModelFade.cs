/// <summary>
/// Fades a model in or out on the game's clock. The fade writes the shared materials, so all models that are drawn with them fade together.
/// </summary>
sealed class ModelFade(GameObject model)
{
    /// <summary>The model's renderers, collected at the first change: weapons that come later are not faded.</summary>
    Renderer[]? rd;
    bool run;
    bool show;
    float elapsed;
    float colorFadeMax;

    public void Start(bool show, float seconds)
    {
        this.show = show;
        colorFadeMax = seconds;
        elapsed = 0;
        run = true;
        setAlpha(show ? 0 : 1);
    }

    public void Stop() => run = false;

    public void Update()
    {
        if (!run)
            return;
        elapsed += Time.Delta;
        run = elapsed < colorFadeMax;
        float done = run ? elapsed / colorFadeMax : 1;
        setAlpha(show ? done : 1 - done);
    }

    public void setAlpha(float alpha)
    {
        rd ??= model.GetComponentsInChildren<Renderer>(includeInactive: true);
        foreach (var renderer in rd)
            if (renderer != null)
                renderer.SharedMaterial?.SetFloat("_Alpha", alpha);
    }
}
