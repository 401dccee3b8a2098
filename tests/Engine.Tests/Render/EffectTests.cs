/*
 * Draws small scenes with the engine's shaders and compares the colour at chosen points with
 * values worked out by hand. Most tests put an orange square or a plain block before a flat
 * camera, change one setting, draw and look again, so that the difference can only come from that
 * setting. The settings in LightMaps are static, and the tests that need them set them before
 * drawing.
 */
namespace Engine.Tests;

public class EffectTests : PictureTest
{
    static readonly Color Orange = new(1, 0.5f, 0);

    /// <summary>Cases for a square from -2 to 2 over green: shader, property, value, an x position, and the colour seen there.</summary>
    public static readonly TheoryData<string, string, object, float, Color> Properties = new()
    {
        { "UI/Default", "_Color", new Color(0.5f, 1, 1), 0, new(0.5f, 0.5f, 0) },
        { "UI/Custom/Default", "_Strength", 0.5f, 0, new(0.5f, 0.25f, 0) },
        { "UI/Custom/Default", "_IsGray", 1f, 0, new(0.59f, 0.59f, 0.59f) },
        { "UI/Model", "_Light", 0.5f, 0, new(0.5f, 0.25f, 0) },
        { "Unlit/Transparent", "_Transparency", 0.5f, 0, new(0.5f, 0.75f, 0) },
        { "Unlit/Transparent", "_LuminosityAmount", 1f, 0, new(0.59f, 0.59f, 0.59f) },
        { "Game/Build/Sprite Fill2", "_Fill", 0.5f, -0.1f, Orange },
        { "Game/Build/Sprite Fill2", "_Fill", 0.5f, 0.1f, Green },
        { "Game/Build/Sprite Flash and Translate", "_TranslateVector", new Vector4(3, 0, 0, 0), 4, Orange },
        { "Game/Build/Sprite Flash and Translate", "_TranslateVector", new Vector4(3, 0, 0, 0), 0, Green },
        { "Effect/Blend", "_TintColor", new Color(1, 1, 1, 0), 0, Green },
        { "Effect/Add", "_TintColor", new Color(1, 0, 0), 0, new(1, 1, 0) },
        { "Line/March", "_A", 0.5f, 1, new(0.5f, 0.75f, 0) },
        { "Custom/dissolve", "_BurnAmount", 1f, 0, Green },
    };

    /// <summary>
    /// The expected colours follow from orange (1, 0.5, 0) over green (0, 1, 0). Half transparent
    /// gives (0.5, 0.25 + 0.5, 0), and adding orange tinted to (1, 0, 0) gives (1, 1, 0). Grey is
    /// 0.299 + 0.587 * 0.5, about 0.59. A fill of 0.5 shows the left half only, and a shift by 3
    /// moves the square to between 1 and 5.
    /// </summary>
    [Theory]
    [MemberData(nameof(Properties))]
    public void Properties_change_what_is_seen(string shader, string property, object value, float x, Color expected)
    {
        var camera = FlatCamera();
        // Lies behind the square through its lower order, so see-through and missing parts show
        // green.
        Square(Green, 0, 0, 20, order: -1);
        var square = Square(Orange, 0, 0, 4);
        var material = square.SharedMaterial = new Material(Shader.Find(shader));
        // Catches a misspelt or missing property here, before a wrong colour has to be explained.
        Assert.True(material.Has(property));
        if (value is Color color)
            material.SetColor(property, color);
        else if (value is Vector4 vector)
            material.SetVector(property, vector);
        else
            material.SetFloat(property, (float)value);
        Draw().Shows(expected, camera, x, 0);
    }

    [Theory]
    [InlineData("Effect/Blend")]
    [InlineData("UI/Custom/Default")]
    public void Everything_can_be_clipped_to_a_part_of_the_view(string shader)
    {
        var camera = FlatCamera();
        var square = Square(Orange, 0, 0, 4);
        var material = square.SharedMaterial = new Material(Shader.Find(shader));
        // The borders are parts of the view and not units: x = 0.5 is still inside a right border
        // of 0.1, while x = 1.5 is outside.
        material.SetVector("_ClipRect", new(-0.1f, -1, 0.1f, 0.2f));
        // The rectangle alone does nothing until the keyword is switched on.
        Draw().Shows(Orange, camera, 1.5f, 0);
        material.SetKeyword("_CLIP_ON", true);
        var shot = Draw();
        shot.Shows(Color.Black, camera, 1.5f, 0);
        // Beyond the upper border of 0.2, so the height is clipped as well as the width.
        shot.Shows(Color.Black, camera, 0.5f, 1.5f);
        shot.Shows(Orange, camera, 0.5f, 0);
    }

    [Fact]
    public void A_split_alpha_texture_cuts_its_sprite()
    {
        var camera = FlatCamera();
        // Point filtering keeps the two pixels apart, so the cut in the middle is sharp.
        var alpha = new Texture2D(2, 1) { Filter = TextureFilter.Point };
        alpha.SetPixel(0, 0, Color.White);
        alpha.SetPixel(1, 0, Color.Black);
        var square = Square(Orange, 0, 0, 4);
        square.Sprite = new Sprite(Texture2D.White, new(0, 0, 1, 1), new(0.5f, 0.5f), 1) { AlphaTexture = alpha };
        var shot = Draw();
        shot.Shows(Orange, camera, -1, 0);
        // The black pixel means fully transparent, and the camera's background shows through.
        shot.Shows(Color.Black, camera, 1, 0);
    }

    /// <summary>Graphics cards refuse faulty shader programs; each effect must do for pictures, masks, models and their shadows.</summary>
    [Fact]
    public void All_effects_are_accepted_for_all_uses()
    {
        var device = GraphicsDevice.Current!;
        foreach (var effect in Effects.All)
        foreach (int keywords in new[] { 0, (1 << effect.Keywords.Length) - 1 })
        {
            ProgramKind[] kinds =
            [
                new(Geometry.Stream, keywords, Slots: 8),
                new(Geometry.Stream, keywords, Pass: 2, Mask: true),
                new(Geometry.BlendedBones, keywords),
                new(Geometry.OneBone, keywords, Slots: 0, OneSun: true),
                new(Geometry.Rigid, keywords, Shadow: effect.DropsShadow),
            ];
            foreach (var kind in kinds)
                _ = new GpuProgram(device.Gl, effect, kind);
            // Builds the first kind once more with the device's own answer on indexing samplers,
            // which the loop leaves out.
            _ = new GpuProgram(device.Gl, effect, kinds[0], device.IndexesSamplers);
        }
    }

    [Fact]
    public void Light_comes_from_maps_and_from_lamps_that_shine_on_the_layer()
    {
        var camera = FlatCamera();
        var wall = new GameObject("wall").AddComponent<MeshRenderer>();
        wall.GameObject.AddComponent<MeshFilter>().Mesh = new Mesh
        {
            Vertices = [new(-4, -2, 0), new(-4, 2, 0), new(4, 2, 0), new(4, -2, 0)],
            Uv = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)],
            Normals = [-Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ, -Vector3.UnitZ],
            Triangles = [0, 1, 2, 0, 2, 3],
        };
        var map = new Texture2D(2, 1) { Filter = TextureFilter.Point };
        map.SetPixel(0, 0, Orange);
        map.SetPixel(1, 0, Color.Black);
        // Entry 0 is empty and the wall uses entry 1, so the index must really be looked up.
        LightMaps.Maps = [null, map];
        wall.SharedMaterial = new Material(Shader.Find("Custom/Lightmap/Unlit"));
        wall.LightmapIndex = 1;
        var shot = Draw();
        // The map is stretched over the wall from -4 to 4, so its left pixel covers x = -2 and its
        // right one x = 2.
        shot.Shows(Orange, camera, -2, 0);
        shot.Shows(Color.Black, camera, 2, 0);

        wall.SharedMaterial = new Material(Shader.Find("Custom/role"));
        var lamp = new GameObject("lamp").AddComponent<Light>();
        lamp.Directional = false;
        lamp.Color = Color.Red;
        lamp.Range = 4;
        lamp.Intensity = 1;
        // One unit in front of the wall, on the side its normals face. The near point is 1 away,
        // the far one sqrt(36 + 1), about 6.1, and so outside the range of 4.
        lamp.Transform.Position = new(-3, 0, -1);
        shot = Draw();
        Color near = shot.At(camera, new(-3, 0, 0));
        Color far = shot.At(camera, new(3, 0, 0));
        Assert.True(near.R > near.G + 0.2f);
        // Equal red and green mean that no red light arrives here, whatever the other light adds.
        Assert.Equal(far.G, far.R);
        // The wall was not put on layer 5, so the lamp must now pass it over even close by.
        lamp.CullingMask = 1 << 5;
        near = Draw().At(camera, new(-3, 0, 0));
        Assert.Equal(near.G, near.R);
    }

    [Fact]
    public void Models_drop_flat_shadows_on_the_ground_of_their_own_height()
    {
        var camera = new GameObject("camera").AddComponent<Camera>();
        camera.Transform.Position = new(0, 20, 0);
        camera.Transform.EulerAngles = new(90, 0, 0);
        camera.Background = Color.White;
        var block = new GameObject("block").AddComponent<MeshRenderer>();
        // the top and the bottom of the box both cast a shadow, which must darken the ground only once
        block.GameObject.AddComponent<MeshFilter>().Mesh = Mesh.Box(new(0, 4.5f, 0), new(2, 1, 2), Color.Red);
        block.SharedMaterial = new Material(Shader.Find("Custom/role_battle"));
        // The ground here is bare at first; the point lies well beside the block, where its
        // slanting shadow will fall.
        Draw().Shows(Color.White, camera, -2.2f, 0, 4.5f);
        LightMaps.Shadows = true;
        // Darkened once, white becomes 0.7. If the top and the bottom both counted, it would be
        // 0.7 * 0.7 = 0.49.
        Draw().Shows(new(0.7f, 0.7f, 0.7f), camera, -2.2f, 0, 4.5f);
        // The box reaches from y = 4 to 5, so with the ground at 4 the shadow stays close to it
        // and leaves this point white.
        block.SetOwnFloat("_H", 4);
        Draw().Shows(Color.White, camera, -2.2f, 0, 4.5f);

        // Puts the ground back to where the shadow did reach the point, so only the camera's room
        // can explain that it is missing below.
        block.SetOwnFloat("_H", 0);
        camera.Transform.SetParent(new GameObject("room").AddComponent<LightRoom>().Transform, true);
        Draw().Shows(Color.White, camera, -2.2f, 0, 4.5f);
    }

    /// <summary>
    /// White shows which lamps count: a channel without a lamp stays at 0.6 and one with a lamp
    /// reaches 1.
    /// </summary>
    [Fact]
    public void A_camera_draws_with_the_lights_of_its_own_room_only()
    {
        var camera = FlatCamera();
        var block = new GameObject("block").AddComponent<MeshRenderer>();
        block.GameObject.AddComponent<MeshFilter>().Mesh = Mesh.Box(Vector3.Zero, new(4), Color.White);
        var room = new GameObject("room").AddComponent<LightRoom>();
        Lamp(Color.Red, null);
        Lamp(Green, room.Transform);
        var blue = Lamp(new(0, 0, 1), new GameObject("other room").AddComponent<LightRoom>().Transform);

        // The camera is in no room, so only the red lamp outside the rooms lights the block.
        Draw().Shows(new(1, 0.6f, 0.6f), camera, 0, 0);
        // Keeps the camera where it is in the world, so that only its room changes. The green lamp
        // now counts and the red one no longer does.
        camera.Transform.SetParent(room.Transform, true);
        Draw().Shows(new(0.6f, 1, 0.6f), camera, 0, 0);
        // Lets the lamp light a second room without moving it there, so blue joins green.
        blue.ShineInto(room);
        Draw().Shows(new(0.6f, 1, 1), camera, 0, 0);

        // The parent decides the room; null leaves the lamp outside all of them.
        static Light Lamp(Color color, Transform? parent)
        {
            var lamp = new GameObject("lamp").AddComponent<Light>();
            lamp.Color = color;
            lamp.Transform.SetParent(parent, false);
            return lamp;
        }
    }
}
