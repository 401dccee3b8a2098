/*
 * Plays a skill on its preview stage and photographs it at eight moments and once more at the end.
 * The stage has its own view, so the scene's camera is switched off.
 */
using System.Collections;
using Engine;

namespace Gallery.Shown;

sealed class SkillPreview : ModelScene
{
    const int FallingGeese = 1002;

    public override string Name => "preview";
    public override string Shows => "the stage on which a hero presents a skill, from start to end";
    public override float SettleTime => 7;

    protected override IEnumerable<string> MoreModels => ["effect/E_skillshow"];

    protected override IEnumerator Show()
    {
        camera.Enabled = false;
        var stage = Spawn("effect/E_skillshow", new(500, 0, 0), 0).GetComponent<SkillShowSceneMono>()!;
        bool ended = false;
        // Play starts once the role has been created, and its own callback sets the flag that the
        // last wait looks at.
        stage.CreateRole("lin_ze", FallingGeese, () => stage.Play(() => ended = true));
        float start = Time.Now;
        foreach (float moment in new[] { 0.05f, 0.45f, 0.7f, 0.95f, 1.25f, 1.6f, 2, 2.5f })
        {
            yield return Wait.Until(() => Time.Now - start >= moment);
            // Prints the time measured, as the wait ends on the first frame at or after the
            // moment.
            yield return Take($"{Time.Now - start:0.00} s");
        }
        yield return Wait.Until(() => ended);
        yield return Take($"the end, {Time.Now - start:0.00} s");
        ShowFilm(3);
    }
}
