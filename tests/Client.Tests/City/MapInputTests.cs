/*
 * Checks how touches, simulated pinches and mouse input reach the camera and a siege map. Control
 * subclasses PinchCamera with fixed limits and counts drag steps, while Receiver writes down the
 * pointer events it gets. The finger tests put two fingers down through StartPinch and then feed
 * moves through Finger, which lets time pass after each one so that the camera reacts before the
 * next. The dragger test pushes mouse input instead and reads the Receiver at the end.
 */
using System.Numerics;
using Engine;
using kq.city;
using Xunit;

namespace Client.Tests.City;

public class MapInputTests : GameTest
{
    readonly Camera camera;

    public MapInputTests()
    {
        camera = new GameObject("camera").AddComponent<Camera>();
        camera.Orthographic = true;
    }

    /// <summary>The fingers begin 400 pixels apart.</summary>
    [Theory]
    [InlineData(8, "420", 7)]
    [InlineData(4, "410", 3.6)]
    [InlineData(4, "390", 4.5)]
    [InlineData(14, "390", 14.4)]
    [InlineData(4, "500 450", 3)]
    [InlineData(4, "500 400 390", 8.5)]
    [InlineData(14, "300 350", 15)]
    public void A_pinch_slows_down_beyond_the_soft_limits_and_stops_at_the_hard_ones(float size, string distances, double expected)
    {
        StartPinch(size);
        // Each distance is a step of its own. Inside the soft limits a pixel is worth 0.05, so 20
        // pixels turn 8 into 7. At 4, going further down costs only 0.4 for 10 pixels, while going
        // back up gives the full 0.5. Once 500 has pinned the size at 3, a turn to 450 leaves it
        // there, but going on to 390 gives 3 + 110 * 0.05 = 8.5.
        foreach (string distance in distances.Split(' '))
            Finger(1, 100 + float.Parse(distance), TouchPhase.Moved);
        Assert.Equal(expected, camera.OrthographicSize, 0.001);
    }

    [Fact]
    public void The_view_springs_back_and_drags_again_only_when_the_last_finger_has_gone()
    {
        var control = StartPinch(5.5f);
        // The 30 pixels take 1.5 off 5.5. The step begins inside the soft limits, so it runs at
        // the full rate although it ends below 5.
        Finger(1, 530, TouchPhase.Moved);
        Finger(1, 530, TouchPhase.Ended);
        // Forgets the steps counted so far, so that only the second with one finger left is
        // judged.
        control.Drags = 0;
        Pass(1);
        Assert.Equal((4, 0), (camera.OrthographicSize, control.Drags));

        Finger(0, 100, TouchPhase.Ended);
        Pass(1);
        Assert.Equal(5, camera.OrthographicSize);
        Assert.NotEqual(0, control.Drags);
    }

    [Fact]
    public void A_simulated_pinch_zooms_by_its_own_steps()
    {
        var control = camera.GameObject.AddComponent<Control>();
        camera.OrthographicSize = 8;
        for (int notch = 0; notch < 2; notch++)
        {
            control.test_touch_two = control.test_touch_two_touchdown = true;
            control.test_touch_two_distance = 400;
            Pass(0.05f);
            control.test_touch_two_distance = 410;
            Pass(0.05f);
            // Letting go makes 400 a fresh start for the next notch; otherwise the way back from
            // 410 would count as a pinch too.
            control.test_touch_two = control.test_touch_two_touchdown = false;
            Pass(0.05f);
        }
        Assert.Equal(7, camera.OrthographicSize);
    }

    [Fact]
    public void The_dragger_tells_the_siege_map_of_taps_and_drags_but_not_of_a_tap_after_a_drag()
    {
        new GameObject("events").AddComponent<EventSystem>();
        camera.GameObject.AddComponent<ColliderRaycaster>();
        camera.Transform.Position = new(0, 0, -10);
        var map = new GameObject("FortMap") { Layer = Layers.SlgMap };
        map.Transform.Position = new(2, 1, 0);
        map.AddComponent<BoxCollider>().Size = new(100, 100, 0.1f);
        var receiver = new Receiver();
        map.AddComponent<BuildMapDragger>().fight2MapManger = receiver;
        var middle = new Vector2(Screen.Width, Screen.Height) / 2;

        PushedInput.Click(middle);
        Pass(0.2f);
        PushedInput.Button(middle, true);
        Pass(0.1f);
        PushedInput.Move(middle + new Vector2(50, 0));
        Pass(0.05f);
        PushedInput.Button(middle + new Vector2(50, 0), false);
        Pass(0.1f);

        Assert.Equal(["click FortMap", "begin", "drag", "end"], receiver.Heard);
        Assert.True(new MapProjection(camera, map.Transform).TryPointUnder(middle, out var point));
        // The camera looks at the world's origin and the map lies at (2, 1), so the middle of the
        // screen is (-2, -1) in the map's own coordinates.
        Assert.Equal(0, Vector2.Distance(new(-2, -1), point), 0.001);
    }

    Control StartPinch(float size)
    {
        var control = camera.GameObject.AddComponent<Control>();
        Finger(0, 100, TouchPhase.Began);
        Finger(1, 500, TouchPhase.Began);
        // Set last, so that the frames in which the fingers go down cannot alter the size a test
        // starts from.
        camera.OrthographicSize = size;
        return control;
    }

    /// <summary>
    /// The height stays at 300, so the distance between two fingers is the difference of their x
    /// alone.
    /// </summary>
    static void Finger(int finger, float x, TouchPhase phase)
    {
        PushedInput.Finger(finger, new(x, 300), phase);
        Pass(0.05f);
    }

    public sealed class Control : PinchCamera
    {
        public int Drags { get; set; }
        protected override Camera? ZoomedCamera => GetComponent<Camera>();
        /// <summary>
        /// Soft limits 5 and 13, hard limits 3 and 15; the expected sizes in the tests depend on
        /// them.
        /// </summary>
        protected override ZoomLimits Limits => new(5, 13, 3, 15);
        protected override bool IsZoomStopped => false;

        protected override bool IsTouchBlocked(int touchIndex) => false;

        protected override void StepDrag() => Drags++;

        protected override void EndDrag() { }

        protected override void OnLateUpdate() => SpringBack(StepPointers());
    }

    sealed class Receiver : IMapPointerReceiver
    {
        public List<string> Heard { get; } = [];

        public void OnPointerDragBegin(Vector3 position) => Heard.Add("begin");

        public void OnPointerDrag(Vector3 position) => Heard.Add("drag");

        public void OnPointerDragEnd(Vector3 position) => Heard.Add("end");

        public void OnPointerClick(Vector3 position, List<HitResult> hits) => Heard.Add("click " + hits[0].GameObject.Name);
    }
}
