/*
 * Tests how figures described in XML become objects, meshes and sprites. Most tests write a
 * figure, build it and examine the loaded asset, but the test of the blocks asks the builder for
 * its model directly, since it needs the faces before they become a mesh. MeshOf fetches the one
 * mesh of a loaded figure for the tests that compare or inspect meshes.
 */
namespace ContentBuilder.Tests;

public class FigureTests : ContentTest
{
    /// <summary>
    /// The same figure is used twice: left as it is, and right with an id, a material and a light
    /// of its own. Differences between the two show what a template may override. The root bone's
    /// name joins the id "right" and the joint "Upper Arm", with underscores for the spaces.
    /// </summary>
    [Fact]
    public void A_figure_in_a_template_has_its_joints_components_and_material_under_each_name()
    {
        Write(
            "figures/doll.figure.xml",
            """
            <figure>
              <Light color="palette:red"/>
              <joint name="bottom"/>
              <joint name="Upper Arm" at="0,1,0" rot="0,90,0"/>
              <joint name="tip" in="Upper Arm" at="0,0,2"/>
              <box joint="Upper Arm" color="red"/>
            </figure>
            """
        );
        Write("res/a.vaskel/glass.material.xml", """<material shader="Custom/TextureAlpha"/>""");
        Write(
            "res/a.vaskel/pair.template.xml",
            """
            <template><object name="pair">
              <SkinnedMeshRenderer rootBone="#right_Upper_Arm"/>
              <figure of="doll" name="left"/>
              <figure of="doll" name="right" id="right" pos="5,0,0" material="@:glass"><Light color="palette:jade"/></figure>
            </object></template>
            """
        );
        Build();

        var pair = Load<GameObject>("a", "pair");
        var left = pair.Transform.Find("left")!.GameObject;
        var right = pair.Transform.Find("right")!.GameObject;
        Assert.NotNull(left.Transform.Find("bottom"));
        // The arm stands at 5,1,0 and is turned by 90 degrees, which takes the tip's offset 0,0,2
        // to 2,0,0 and so the tip to 7,1,0.
        Assert.True(Vector3.Distance(new(7, 1, 0), right.Transform.Find("Upper Arm/tip")!.Position) < 1e-3f);
        Assert.Same(right.Transform.Find("Upper Arm"), pair.GetComponent<SkinnedMeshRenderer>()!.RootBone);
        Assert.Equal(new Color(1, 0, 0), Assert.Single(left.GetComponentsInChildren<Light>(true)).Color);
        // Single shows that the Light in the template changes the figure's own Light, from red to
        // jade, and does not add a second one.
        Assert.Equal(new Color(0, 1, 0), Assert.Single(right.GetComponentsInChildren<Light>(true)).Color);
        Assert.Equal("Custom/role", left.GetComponent<Renderer>()!.SharedMaterial!.Shader!.Name);
        Assert.Same(Load<Material>("a", "glass"), right.GetComponent<Renderer>()!.SharedMaterial);
        // Both uses share one mesh, although their materials differ.
        Assert.Same(MeshOf(left), MeshOf(right));
    }

    /// <summary>
    /// The left side of the box faces -X in the scene without a turn, -Z after -90 degrees and +X
    /// after 180. The brightness painted into the mesh must therefore drop from 1 to 0.8 and 0.6,
    /// which works only if the build counts the turn of the parent object.
    /// </summary>
    [Theory]
    [InlineData(0, 1.0f)]
    [InlineData(-90, 0.8f)]
    [InlineData(180, 0.6f)]
    public void Painted_light_follows_the_turn_of_the_figure_in_its_scene(int parentYaw, float brightnessOfLeftSide)
    {
        Write("figures/block.figure.xml", """<figure rim="0"><box color="red"/></figure>""");
        Write(
            "res/a.vaskel/a.template.xml",
            $"""<template><object name="a" rot="0,{parentYaw},0"><figure of="block" light="painted" colors="red=jade"/></object></template>"""
        );
        Build();

        var mesh = MeshOf(Load<GameObject>("a", "a"));
        // The normals are in the figure's own space, so the same side is picked whatever the turn.
        // If no normal matched, the index -1 would throw.
        var color = mesh.Colors[Array.FindIndex(mesh.Normals, normal => normal.X < -0.9f)];
        // The template swaps red for jade, which is pure green, so the red part is 0 and the green
        // part is the brightness itself.
        Assert.Equal(0, color.R);
        Assert.Equal(brightnessOfLeftSide, color.G, 0.01f);
    }

    /// <summary>
    /// The last two rows give the same triangle in opposite directions, so the order of a plate's
    /// points must not turn its faces inside out.
    /// </summary>
    [Theory]
    [InlineData("""<box taper="0.5,0" bevel="0.2"/>""")]
    [InlineData("""<cone from="0,-1,1" to="0,1,-1" size="0.3"/>""")]
    [InlineData("""<ball rot="20,30,40" mirror="true"/>""")]
    [InlineData("""<dome around="3"/>""")]
    [InlineData("""<plate points="-1,-1 1,-1 0,1"/>""")]
    [InlineData("""<plate points="-1,-1 0,1 1,-1"/>""")]
    public void Blocks_face_outwards_and_their_hull_inwards(string block)
    {
        Write("figures/block.figure.xml", $"<figure>{block}</figure>");

        var faces = new Builder(Content).Model("block").Rig.Root.Faces;
        // Without this a block that has no hull would pass the loop unnoticed.
        Assert.Contains(faces, face => face.Hull);
        foreach (var face in faces)
        {
            var c = face.Corners;
            var byWinding = Vector3.Cross(c[1] - c[0], c[2] - c[0]);
            Assert.True(Vector3.Dot(byWinding, face.Normal) > 0);
            // A negative product means that the face looks towards the origin. This tells inside
            // from outside only while the origin is not outside the block, so a new row must be
            // placed around it.
            Assert.Equal(face.Hull, Vector3.Dot(face.Normal, c[0]) < 0);
        }
    }

    [Fact]
    public void Frames_show_each_facing_around_the_pivot_and_list_their_clips()
    {
        // The box reaches from the origin forwards only, so its picture must begin at the pivot
        // and extend to the side it faces.
        Write("figures/arrow.figure.xml", """<figure rim="0"><box from="0,0,0" to="0,0,1" size="0.2"/></figure>""");
        Write("res/a.vaskel/walker.template.xml", """<template><object name="a"><F2Animation anisScrObj="@:arrow"/></object></template>""");
        Write("res/a.vaskel/still.frames.xml", """<frames of="arrow" size="50,40" trim="false"/>""");
        Write(
            "res/a.vaskel/arrow.frames.xml",
            """<frames of="arrow" size="100" pivot="0.5,0.2" scale="40"><clip name="move" count="3" facings="-90,90" event="onAttack" eventAt="1"/></frames>"""
        );
        Build();

        // The name is made of the file, the clip with the number of the facing from 1, and the
        // frame from 0. Facing -90 is move1 and 90 is move2.
        var toLeft = Load<Sprite>("a", "arrow_move1_0");
        var toRight = Load<Sprite>("a", "arrow_move2_2");
        Assert.Equal(new Vector2(0.5f, 0.2f), toLeft.Pivot);
        // The trimmed picture ends at the pivot when the arrow points left, and starts there when
        // it points right.
        Assert.Equal(toLeft.Size.X / 2, toLeft.TextureOffset.X + toLeft.TextureRect.Width, 1f);
        Assert.Equal(toRight.Size.X / 2, toRight.TextureOffset.X, 1f);
        Assert.Equal(toRight.Size.Y * 0.2f, toRight.TextureOffset.Y + toRight.TextureRect.Height / 2, 1f);
        // A size of 50 in the source takes 100 pixels of the texture.
        Assert.Equal(100, Load<Sprite>("a", "still").TextureRect.Width);

        var animation = Load<GameObject>("a", "walker").GetComponent<F2Animation>()!;
        var clips = animation.anisScrObj!;
        var second = clips.aniInfoList[clips.aniNameList.IndexOf("move2")];
        // Two facings with three frames make six sprites.
        Assert.Equal(6, animation.sprites.Length);
        // Adding length to start gives the last frame, not the one after it. Like eventFrame
        // below, the sum is a position in the list that the clips share.
        Assert.Same(toRight, clips.realSprList[second.start + second.length].sprite);
        Assert.Equal("arrow_move2_1", clips.realSprList[second.eventFrame].sprite!.Name);
    }

    [Fact]
    public void The_points_of_a_rig_are_preset_unless_the_figure_sets_them()
    {
        // The figure sets point_top to "hit" although it also has a joint "top", to show that its
        // own choice wins.
        Write(
            "res/a.vaskel/a.figure.xml",
            """
            <figure>
              <BindPoint point_top="#hit"/><joint name="top"/><joint name="hit"/><joint name="H_weapon_R"/><box/>
              <joint name="H_weapon_O1"/><joint name="H_weapon_O_back"/><joint name="H_wuqi_O_back"/>
            </figure>
            """
        );
        Build();

        var rig = Load<GameObject>("a", "a").GetComponent<BindPoint>()!;
        Assert.Equal("H_weapon_R", rig.weapon_right!.Name);
        Assert.Equal("hit", rig.point_top!.Name);
        Assert.Null(rig.weapon_left);
        Assert.Equal(["H_weapon_O1", "H_weapon_O_back"], rig.weapon_others!.Select(point => point!.Name));
        // Both lists run in parallel. H_weapon_O1 has no H_wuqi partner, so its place holds null
        // and the partner of H_weapon_O_back keeps index 1.
        Assert.Equal([null, "H_wuqi_O_back"], rig.weapon_effect_others!.Select(point => point?.Name));
    }

    static Mesh MeshOf(GameObject figure) => figure.GetComponentsInChildren<MeshFilter>(true).Single().Mesh!;
}
