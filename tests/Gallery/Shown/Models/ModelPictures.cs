/*
 * Fills a canvas with two rows of five columns. In the upper row ShowPicture puts a person's model
 * picture on grounds of different colours. In the lower row Stage makes a captioned field for each
 * way of bringing models and effects onto a canvas: a UIModel, a role added through the effect
 * layer, a glow below and above a card, and a dissolving icon. The models and weapons of the
 * people have been preloaded by ModelScene before Show starts.
 */
using System.Collections;
using System.Numerics;
using Engine;
using kq.ui.ext;
using uiext;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class ModelPictures : ModelScene
{
    const float Width = 220;

    static readonly Quaternion Facing = Rotations.Euler(new(0, 155, 0));
    /// <summary>
    /// The length sets the number of pictures, and the index also picks the person, so there must
    /// not be more grounds than people.
    /// </summary>
    static readonly Color[] Grounds = [Color.White, Color.Black, new(1, 0, 1), Paper, new(0.36f, 0.37f, 0.53f)];

    public override string Name => "pictures";
    public override string Shows => "model pictures on any ground, models and effects on a canvas, a dissolving image";
    public override float SettleTime => 2;

    protected override IEnumerator Show()
    {
        var panel = GameObject.NewElement("Panel", UGUIUtil.AddCommonRoot());
        panel.Layer = Layers.UI;
        panel.Rect!.Stretch();
        panel.AddComponent<Canvas>().SortAt(10);
        new GameObject("a warm light of the scene, which must not reach the upper row").AddComponent<Light>().Color = new(1, 0.6f, 0.5f);
        for (int i = 0; i < Grounds.Length; i++)
            ShowPicture(panel.Transform, i);

        var effects = UIEffectLayer.instance;
        var size = new Vector3(90);
        Stage(panel.Transform, 0, "UIModel").AddComponent<UIModel>().AddByPos("role/gu_yan", "|hammer_r", new(0, -110, 0), size, Facing);
        effects.AddRole("role/su_wan", "bow_l", Stage(panel.Transform, 1, "AddRole"), new(0, -110, 0), size, Facing);
        ShowGlow(Stage(panel.Transform, 2, "effect below"), above: false);
        ShowGlow(Stage(panel.Transform, 3, "effect above"), above: true);
        var burning = Box(Stage(panel.Transform, 4, "dissolve").Transform, "Icon", 30, 50, 160, 160, Color.White);
        LuaUtil.SetImage(burning, "skill", "geese");
        // Twice the settle time keeps the icon in the middle of its dissolve when the settle time
        // is over.
        effects.PlayUIImageDisSolve(burning, 2, 2 * SettleTime);
        // Nothing here waits; the statement makes the method an iterator.
        yield break;
    }

    /// <summary>Shows one person's model picture in a column. The picture in the last column is dimmed.</summary>
    static void ShowPicture(Transform panel, int column)
    {
        var ground = Box(panel, "Ground", 10 + column * (Width + 4), 10, Width, 300, Grounds[column]);
        var picture = Element(ground.Transform, "Picture", 0, 0, Width, 300).GameObject.AddComponent<ModelImage>();
        picture.rootTemplate = "prefab/common/modelslot";
        picture.Show2("role/" + People[column].Model, Vector3.Zero, Vector3.One, Facing);
        // The target is the model that Show2 has made, so the weapons can be loaded only after
        // that call.
        picture.target!.GetComponent<BindPoint>()!.LoadWeaps(People[column].Weapon);
        picture.SetImageLight(column == Grounds.Length - 1 ? 0.4f : 1);
    }

    /// <summary>
    /// Makes a column of the lower row and returns an element stretched over it, to which models
    /// and effects are attached. Columns are 224 apart, so column 2 starts at 458.
    /// </summary>
    static GameObject Stage(Transform panel, int column, string caption)
    {
        var ground = Box(panel, caption, 10 + column * (Width + 4), 320, Width, 310, new(0.3f, 0.55f, 0.47f));
        ground.GameObject.Layer = Layers.UI;
        Label(ground.Transform, caption, 0, 276, Width, 30, 18, Paper, TextAlignment.MiddleCenter);
        var middle = GameObject.NewElement("Middle", ground.Transform);
        middle.Layer = Layers.UI;
        middle.Rect!.Stretch();
        return middle;
    }

    /// <summary>
    /// The card is handed over as the reference for the order of drawing, and the last argument
    /// picks the side: 1 above it, 2 below. The text on the card makes the difference visible.
    /// </summary>
    static void ShowGlow(GameObject stage, bool above)
    {
        var card = Box(stage.Transform, "Card", 50, 95, 120, 120, Ink);
        Label(card.Transform, "雁回关", 0, 0, 120, 120, 28, Paper, TextAlignment.MiddleCenter);
        UIEffectLayer.instance.AddNew(
            "effect/E_UI_card_glow",
            stage,
            card.GameObject,
            Vector3.Zero,
            Vector3.One,
            Quaternion.Identity,
            null,
            above ? 1 : 2
        );
    }
}
