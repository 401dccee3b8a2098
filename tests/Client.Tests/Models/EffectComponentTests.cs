/*
 * Tests the components that sit on effect objects: time scaling, camera shakes, delayed parts,
 * particles and texture scrolling. Make puts a component on a hidden object, fills it and shows
 * the object, which starts the component's own clock. A test then moves the world on with Pass or
 * World.Step and reads the outcome from the engine. Pass counts real seconds, so at a Time.Scale
 * of 2 a Pass of 0.4 brings 0.8 s of game time.
 */
using System.Numerics;
using Engine;
using kq.model;
using kq.service;
using Xunit;

namespace Client.Tests.Models;

public sealed class EffectComponentTests : GameTest
{
    /// <summary>Makes a component whose fields are filled before it wakes, as from a template.</summary>
    static T Make<T>(Action<T> fill)
        where T : Component, new()
    {
        var effect = new GameObject("effect");
        effect.SetActive(false);
        var made = effect.AddComponent<T>();
        fill(made);
        effect.SetActive(true);
        return made;
    }

    static TimeScaler Slowing(float scale) =>
        Make<TimeScaler>(scaler =>
            scaler.arrayTimeScaleData = [
                new TimeScaleData
                {
                    // Thirty frames make one second of game time, so the step runs from 0.5 s to
                    // 1.5 s.
                    beginFrame = 15,
                    endFrame = 45,
                    scale = scale,
                },
            ]
        );

    /// <summary>Each step ends after 1.5 s of game time, or its object is hidden within the step.</summary>
    [Theory]
    [InlineData(false, 2)]
    [InlineData(true, 2)]
    [InlineData(false, 3)]
    [InlineData(true, 3)]
    [InlineData(false, 0.25f)] // the scale of a step, but not set by it
    public void After_the_steps_of_all_scalers_the_game_has_the_speed_that_others_have_set(bool hides, float setMeanwhile)
    {
        Time.Scale = 2;
        TimeScaler[] scalers = [Slowing(0.5f), Slowing(0.25f)];
        Pass(0.4f);
        Assert.True(Time.Scale < 1);
        // With 2 nothing is set, and the scalers must bring back the speed they found. The other
        // values must outlast steps that still hold the scale below 1.
        if (setMeanwhile != 2)
            Time.Scale = setMeanwhile;
        Pass(0.2f);
        Assert.True(Time.Scale < 1);
        if (hides)
            Array.ForEach(scalers, scaler => scaler.GameObject.SetActive(false));
        else
            Pass(5);
        Assert.Equal(setMeanwhile, Time.Scale);
    }

    [Theory]
    [InlineData(0.25f, 4)]
    [InlineData(0f, 1)]
    [InlineData(-1f, 1)]
    public void A_step_of_the_time_scaler_ends_even_when_it_stops_the_clock(float scale, float realSeconds)
    {
        Slowing(scale);
        Pass(0.4f);
        Assert.Equal(1, Time.Scale);
        // At 0.25 the step begins at 0.5 s and its one game second lasts 4 s, so it still holds at
        // 4.4 s and is over at 4.7 s. At 0 game time stands still, so real time has to end it: it
        // holds at 1.4 s and is over at 1.7 s. A scale of -1 acts as 0.
        Pass(realSeconds);
        Assert.Equal(Math.Max(0, scale), Time.Scale);
        Pass(0.3f);
        Assert.Equal(1, Time.Scale);
    }

    [Theory]
    [InlineData(0.2f, 2)]
    [InlineData(0.6f, 1)]
    public void Switching_the_time_scaler_off_resets_only_a_scale_of_its_own(float seconds, float scaleAfter)
    {
        var scaler = Slowing(0.5f);
        Pass(seconds);
        // After 0.2 s the step has not begun, so the 2 set here is foreign and must stay. After
        // 0.6 s the scale is the scaler's own 0.5 and goes back to 1.
        if (Time.Scale == 1)
            Time.Scale = 2;
        scaler.GameObject.SetActive(false);
        Assert.Equal(scaleAfter, Time.Scale);
    }

    [Fact]
    public void Shakes_come_once_each_and_showing_the_effect_again_drops_those_to_come()
    {
        var heard = new List<float>();
        Messenger.AddListener<CameraShakeData>(EffectEvent.EFFECT_EVENT_CAMERA_SHAKE, shake => heard.Add(shake.totalTime));
        var shaker = Make<EffectToCameraShake>(made => made.effectToCameraShakeData = [At(0.2f), At(0.6f)]);
        Pass(0.4f);
        // The shake at 0.6 s is still to come here. Showing the object again starts both from the
        // beginning.
        shaker.GameObject.SetActive(false);
        shaker.GameObject.SetActive(true);
        Pass(2);
        Assert.Equal([0.2f, 0.2f, 0.6f], heard);

        static EffectToCameraShakeData At(float time) => new() { shakeTimePoint = time, cameraShakeData = { totalTime = time } };
    }

    [Fact]
    public void Delayed_parts_wait_through_a_pause_and_hide_again_with_each_showing()
    {
        GameObject[] parts = [new("early"), new("late")];
        var delay = Make<EffectDelay>(made =>
        {
            made.objs = parts;
            // The third delay has no part to go with and must be passed over.
            made.tm = [0, 0.5f, 0.1f];
        });
        Pass(0.3f);
        delay.OnPause(true);
        Pass(1);
        Assert.Equal([true, false], parts.Select(part => part.ActiveSelf));
        delay.OnPause(false);
        // 0.3 s and 0.25 s make 0.55 s, just past the late part's 0.5 s, because the paused second
        // does not count.
        Pass(0.25f);
        Assert.True(parts[1].ActiveSelf);
        delay.Enabled = false;
        delay.Enabled = true;
        Assert.DoesNotContain(parts, part => part.ActiveSelf);
    }

    [Fact]
    public void Mesh_particles_wait_while_the_scale_is_zero()
    {
        var particles = new GameObject("particles").AddComponent<ParticleSystem>();
        var place = Make<ParticleMeshScale>(made => made.particles = [null, particles]).Transform;
        place.LocalScale = Vector3.Zero;
        Pass(0.2f);
        Assert.Equal((1, false), (particles.StartSize, particles.IsPlaying));
        // The start size becomes 1 / 4 = 0.25, the inverse of the scale. Scale zero has no
        // inverse, hence the waiting.
        place.LocalScale = new(4);
        Pass(0.1f);
        Assert.Equal((0.25f, true), (particles.StartSize, particles.IsPlaying));
    }

    [Fact]
    public void Real_time_particles_move_while_the_clock_stands()
    {
        var particles = Make<RealTimeParticle>(made => made.GameObject.AddComponent<ParticleSystem>()).GetComponent<ParticleSystem>()!;
        Time.Scale = 0;
        Pass(1);
        Assert.Equal(1, particles.Time, 0.01f);
    }

    [Fact]
    public void A_texture_scrolls_in_spells_also_after_its_renderer_lost_its_own_material()
    {
        var renderer = Make<UVAnim>(made =>
            {
                made.SpeedX = 2;
                made.Duration = 0.5f;
                made.Interval = 1;
                made.GameObject.AddComponent<MeshRenderer>().SharedMaterial = new(Shader.Find("Effect/Blend"))
                {
                    MainTexture = Texture2D.White,
                };
            })
            .GetComponent<MeshRenderer>()!;
        var offsets = new List<float>();
        for (int frame = 0; frame < 10; frame++)
        {
            if (frame == 7)
                renderer.RestoreSharedMaterial();
            World.Step(0.25f);
            offsets.Add(renderer.SharedMaterial!.GetTextureOffset("_MainTex").X);
        }
        // A step of 0.25 s at speed 2 moves the offset by 0.5, so a spell of 0.5 s takes two
        // steps. The offset rests at 1 between spells. The material is restored just before the
        // 1.5, which shows that the second spell reaches the renderer's current material.
        Assert.Equal([0.5f, 1, 1, 1, 1, 1, 1, 1.5f, 2, 1], offsets);
    }
}
