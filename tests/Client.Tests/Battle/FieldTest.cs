/*
 * Sets up a battle for tests of the map's layers and of loot. The constructor registers templates
 * and sprites, builds the controller with its three layers, and calls Muster last, when these are
 * in place.
 */
using Engine;

namespace Client.Tests.Battle;

/// <summary>A battle whose map has a controller with both layers and a backdrop, and the loot models "box" and "bigbox".</summary>
public abstract class FieldTest : BattleTest
{
    /// <summary>
    /// Stands inside the template's root object, so the collider that can be hit lies two levels
    /// below it.
    /// </summary>
    const string Loot = """<object name="model"><object name="body" layer="DropItem"><BoxCollider size="1,1,1"/></object></object>""";

    protected readonly BattleSceneController Field;

    protected FieldTest()
        : base(
            moreBundles: (_, ui) =>
            {
                foreach (string model in (string[])["box", "bigbox"])
                    ui.Add(
                        $"prefab/dropitem/{model}.vaskel",
                        [],
                        bundle => bundle.Add(model, "template", $"""<template><object name="{model}">{Loot}</object></template>""")
                    );
                AddTemplate(ui, "prefab/Blood/DropItem", """<object name="icon" rect="c 0,0 9x9"><Image/></object>""");
                AddTemplate(ui, "prefab/Blood/DropItemPropText", """<DropItemPropText chat="#chat"/><object name="chat" id="chat"/>""");
                ui.Add("atlasnew/icons.vaskel", [], atlas => atlas.AddSprites("gold"));
                ui.Add("atlasnew/resicon.vaskel", [], atlas => atlas.AddSprites("1000002", "1000006"));
            }
        )
    {
        Field = new GameObject("map").AddComponent<BattleSceneController>();
        Field.hei = NewLayer();
        Field.shan = NewLayer();
        Field.BgItems = [NewLayer()];
        Muster();
    }

    static Renderer NewLayer()
    {
        var layer = new GameObject("layer").AddComponent<MeshRenderer>();
        // Each layer gets a material of its own, so fading one leaves the others' values alone.
        // The opacity starts at 0, which the tests read as clear.
        layer.SharedMaterial = new Material(Shader.Find("Effect/Blend"));
        layer.SharedMaterial.SetFloat("_Transparency", 0);
        return layer;
    }
}
