/*
 * Hangs copies of the head widgets under BloodRoot, sets their values, and photographs them at
 * four moments while the icon blinks and the skill's name bursts. Wear makes each copy from its
 * template, and Show then fills it through the component found on it.
 */
using System.Collections;
using Engine;
using kq.res;

namespace Gallery.Shown;

/// <summary>The widgets over a hero's head, made from the templates that heroes wear, at twice their size.</summary>
sealed class HeadWidgets : ModelScene
{
    /// <summary>
    /// Whole numbers separate the layers: 0.6 lies in the first, 1.4 in the second and 2.7 in the
    /// third.
    /// </summary>
    static readonly float[] rages = [0.6f, 1.4f, 2.7f];

    public override string Name => "head-widgets";
    public override string Shows =>
        "head bars with one, two and three layers of rage and a grey one; a blinking icon; the burst of a skill's name";
    public override float SettleTime => 5;

    protected override IEnumerator Show()
    {
        for (int i = 0; i < rages.Length; i++)
        {
            var bar = Wear(i == 2 ? "HeroBloodItem2" : "HeroBloodItem", -380 + i * 380, 190).GetComponent<BloodItem>()!;
            // Health falls from bar to bar: 1, 0.7, 0.4.
            bar.UpdateValue(1 - i * 0.3f, BloodItem.HP, "林泽");
            bar.UpdateValue(rages[i], BloodItem.ANGER, "林泽");
        }
        var grey = Wear("HeroBloodItem", -380, -120).GetComponent<BloodItem>()!;
        grey.UpdateValue(0.5f, BloodItem.HP, "苏晚");
        grey.UpdateValue(0.5f, BloodItem.ANGER, "苏晚");
        grey.SetHideOrGray(BloodItem.GRAY);

        var icon = Wear("BuffItem", -60, -120);
        icon.GetComponentInChildren<Image>()!.Sprite = (Sprite?)
            AssetLoader2.Instance!.loadUIObject("atlasnew/icon.vaskel", "shield", typeof(Sprite));
        icon.GetOrAdd<BuffItemMono>();
        Wear("MainSkillText", 280, -200).GetComponent<MainSkillTextTween>()!.curUseLabel!.Content = "落雁斩";

        float start = Time.Now;
        foreach (float moment in new[] { 0.05f, 0.2f, 0.6f, 1 })
        {
            // Each moment counts from the common start, so the time spent on taking pictures does
            // not add up.
            yield return Wait.Until(() => Time.Now - start >= moment);
            yield return Take($"{moment} s");
        }
        ShowFilm(2);
    }

    /// <summary>
    /// The bundle's path is in lower case while the asset keeps its case: HeroBloodItem2 comes from
    /// prefab/blood/heroblooditem2.vaskel.
    /// </summary>
    static GameObject Wear(string template, float x, float y)
    {
        string bundle = $"prefab/blood/{template.ToLowerInvariant()}.vaskel";
        var widget = GameObject.Instantiate((GameObject)AssetLoader2.Instance!.loadUIObject(bundle, template, typeof(GameObject))!);
        // The parent comes first, as the position and scale set next are relative to it.
        widget.Transform.SetParent(GameObject.Find("BloodRoot")!.Transform, false);
        widget.Transform.LocalPosition = new(x, y, 0);
        widget.Transform.LocalScale = new(2);
        widget.SetActive(true);
        return widget;
    }
}
