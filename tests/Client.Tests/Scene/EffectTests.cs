/*
 * Checks effects that sit on a camera, and light maps that a scene adds to the global list. Most
 * tests add one component, start it by a call or a message, and move time by exact steps with
 * World.Step, so that the values expected at each moment follow from plain arithmetic.
 */
using Engine;
using kq.model;
using Xunit;

public sealed class EffectTests : GameTest
{
    readonly GameObject camera;

    public EffectTests()
    {
        camera = new GameObject("camera");
        camera.AddComponent<Camera>();
    }

    T Add<T>()
        where T : CameraEffectBase, new()
    {
        var effect = camera.AddComponent<T>();
        effect.shader = Shader.Find("Camera/Fade");
        // A step of no length gives the component a frame without using up any of the fade time.
        World.Step(0);
        return effect;
    }

    /// <summary>
    /// After 0.25 of 0.5 seconds types 1 and 2 are half way, while type 3 holds 1. With zero
    /// seconds the start value is still set, and the first step jumps to the end.
    /// </summary>
    [Theory]
    [InlineData(1, 0.5f, 0, 0.5f, 1)]
    [InlineData(2, 0.5f, 1, 0.5f, 0)]
    [InlineData(3, 0.5f, 1, 1, 1)]
    [InlineData(1, 0, 0, 1, 1)]
    [InlineData(2, 0, 1, 0, 0)]
    public void A_fade_goes_its_way_and_stays_at_its_end(int type, float seconds, float first, float halfWay, float last)
    {
        var effect = Add<CameraEffectBase_SG>();
        effect.ToAlphaEffect(type, seconds);
        Assert.Equal(first, effect.alpha);
        World.Step(0.25f);
        Assert.Equal(halfWay, effect.alpha);
        World.Step(1);
        Assert.Equal((last, true), (effect.alpha, effect.run));
    }

    [Fact]
    public void Windows_uncover_the_interface_unless_a_loading_screen_stands_there()
    {
        var effect = Add<UICamera>();
        UICamera.showEffect_Alpha1(0.2f);
        World.Step(0.1f);
        UICamera.showEffect_Alpha1(0.2f);
        World.Step(0.15f);
        // The second call starts the time anew: 0.25 seconds after the first call the effect still
        // runs, because only 0.15 of its 0.2 seconds are over.
        Assert.True(effect.run);
        World.Step(0.1f);
        Assert.False(effect.run);
        Messenger.AddReturnListener(UIEventType.EXIST_LOADING_PANEL, () => true);
        UICamera.showEffect_Alpha0(0.2f);
        Assert.False(effect.run);
        EngineObject.DestroyImmediate(effect);
        // Nothing is asserted here: the static call must simply not throw once its component is
        // destroyed.
        UICamera.showEffect_Alpha1(0.2f);
    }

    [Fact]
    public void A_cinematic_swings_up_and_down_in_even_steps()
    {
        camera.AddComponent<CombineSkillCameraCtrl>();
        World.Step(0.01f);
        // Equal range limits leave no room for chance in the height of the swing.
        Messenger.Broadcast(
            EffectEvent.EFFECT_EVENT_CAMERA_SHAKE,
            new CameraShakeData
            {
                totalTime = 0.3f,
                onceTime = 0.1f,
                rangeMin = 2,
                rangeMax = 2,
            }
        );
        var heights = new List<float>();
        for (int i = 0; i < 40; i++)
        {
            World.Step(0.01f);
            heights.Add(camera.Transform.Position.Y);
        }
        Assert.InRange(heights.Max(), 1.7f, 2.1f);
        Assert.InRange(heights[20], -0.3f, 0.3f);
        // Index i holds the height after i + 1 steps, so these two lie at 0.36 and 0.40 seconds,
        // past the total time of 0.3, when the camera must rest.
        Assert.Equal(heights[35], heights[39]);
    }

    [Fact]
    public void Light_maps_are_added_behind_those_of_the_scene()
    {
        ExpectError("no ligtmap data");
        LightMaps.Maps = [null, null];
        var renderer = new GameObject("house").AddComponent<MeshRenderer>();
        var checker = new GameObject("scene").AddComponent<LightMapChecker>();
        checker.SetLitMapData();
        Assert.Contains(Errors, line => line.Contains("no ligtmap data"));
        checker.m_RendererInfo.Add(new() { renderer = renderer, lightmapIndex = 1 });
        checker.m_Lightmaps.AddRange([new(1, 1), new(1, 1), new(1, 1)]);
        checker.SetLitMapData();
        // Two maps were there and three are added, which makes five; the renderer's index 1 moves
        // up by two to 3.
        Assert.Equal((5, 3), (LightMaps.Maps.Length, renderer.LightmapIndex));
    }
}
