/*
 * Pushes raw events for mouse, fingers, keys and text, steps the world and checks what Input and
 * TextInput report for that frame. Pushed events wait in order until a step takes them in, and
 * some are held back for later steps so that no press is lost. State such as held buttons carries
 * over between frames, so the number of Frame calls is part of what each test checks.
 */
namespace Engine.Tests;

public class InputTests : WorldTest
{
    static void Frame() => World.Step(0.03f);

    [Fact]
    public void A_click_within_one_frame_is_a_press_and_then_a_release()
    {
        PushedInput.Click(new(100, 50));
        // The click needs two frames, one for the press and one for the release. This move waits
        // behind it until the third, so the release is still reported at (100, 50).
        PushedInput.Move(new(300, 50));
        Frame();
        Assert.True(Input.MouseDown(0) && Input.MouseHeld(0) && !Input.MouseUp(0));
        Assert.Equal(new Touch(0, new(100, 50), default, TouchPhase.Began), Assert.Single(Input.Touches));
        Frame();
        Assert.True(!Input.MouseDown(0) && !Input.MouseHeld(0) && Input.MouseUp(0));
        Assert.Equal((new Vector2(100, 50), TouchPhase.Ended), (Input.MousePosition, Input.Touches[0].Phase));
        Frame();
        // The axis is a tenth of the distance: 300 - 100 = 200 gives 20.
        Assert.Equal(
            (new Vector2(300, 50), 20, 0, 0),
            (Input.MousePosition, Input.Axis("Mouse X"), Input.Axis("Mouse Y"), Input.TouchCount)
        );
    }

    [Fact]
    public void Drags_and_the_wheel_add_up_over_a_frame()
    {
        PushedInput.Button(new(10, 10), true);
        Frame();
        PushedInput.Move(new(12, 10));
        PushedInput.Move(new(15, 14));
        PushedInput.Scroll(1);
        PushedInput.Scroll(2);
        Frame();
        // Two moves in one frame join into one delta, from (10, 10) to (15, 14). The wheel
        // likewise adds 1 + 2 = 3, which its axis reports as 0.3.
        Assert.Equal(new Touch(0, new(15, 14), new(5, 4), TouchPhase.Moved), Input.Touches[0]);
        Assert.Equal((3, 0.3f), (Input.ScrollDelta.Y, Input.Axis("Mouse ScrollWheel")));
        Frame();
        Assert.Equal((TouchPhase.Stationary, 0), (Input.Touches[0].Phase, Input.ScrollDelta.Y));
    }

    [Fact]
    public void The_first_finger_is_the_mouse_and_others_are_touches_alone()
    {
        PushedInput.Finger(0, new(100, 100), TouchPhase.Began);
        PushedInput.Finger(1, new(200, 100), TouchPhase.Began);
        Frame();
        Assert.True(Input.MouseDown(0));
        // Where the finger lands is a new start and no mouse movement, however far it is from the
        // last position.
        Assert.Equal(0, Input.Axis("Mouse X"));
        Assert.Equal([(0, TouchPhase.Began), (1, TouchPhase.Began)], Input.Touches.Select(t => (t.FingerId, t.Phase)));
        Frame();
        PushedInput.Finger(0, new(100, 100), TouchPhase.Ended);
        Frame();
        Assert.True(Input.MouseUp(0));
        PushedInput.Finger(1, new(210, 100), TouchPhase.Moved);
        Frame();
        // Finger 0 was reported as ended in the frame before and is gone now; the other keeps its
        // id 1 and does not become the mouse.
        var left = Assert.Single(Input.Touches);
        Assert.Equal((1, TouchPhase.Moved), (left.FingerId, left.Phase));
        Assert.Equal(10, left.Delta.X, 2);
    }

    [Fact]
    public void Fast_taps_of_many_fingers_do_not_pile_up()
    {
        for (int frame = 0; frame < 12; frame++)
        {
            // Even frames put ten fingers down and odd ones lift them. An ended touch still counts
            // in its frame, so the count stays 10; if events fell behind, touches would be left
            // after the extra frame.
            for (int finger = 0; finger < 10; finger++)
                PushedInput.Finger(finger, new(100 * finger, 50), frame % 2 == 0 ? TouchPhase.Began : TouchPhase.Ended);
            Frame();
            Assert.Equal(10, Input.TouchCount);
        }
        Frame();
        Assert.Equal(0, Input.TouchCount);

        // what was typed after a tap does not come before the end of the tap
        PushedInput.Click(new(50, 50));
        PushedInput.Press(Key.A);
        Frame();
        // The first frame takes only the press of the tap, so the key waits with the release for
        // the second.
        Assert.False(Input.KeyDown(Key.A));
        Frame();
        Assert.True(Input.KeyDown(Key.A));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void The_focus_takes_its_fingers_along_whatever_still_comes_from_them(int moving)
    {
        PushedInput.Finger(0, new(100, 100), TouchPhase.Began);
        Frame();
        PushedInput.Finger(1, new(200, 100), TouchPhase.Began);
        PushedInput.Focus(false);
        // The window has lost the focus, so a late move must not bring the finger back, whether it
        // was long down (0) or had just landed (1).
        PushedInput.Finger(moving, new(210, 100), TouchPhase.Moved);
        Frame();
        Frame();
        Assert.Equal((0, false), (Input.TouchCount, Input.MouseHeld(0)));
        PushedInput.Finger(moving, new(210, 100), TouchPhase.Ended);
        Frame();
        // A new touch after the late end must act as the mouse again, so no trace of the old one
        // may block it.
        PushedInput.Finger(0, new(100, 100), TouchPhase.Began);
        Frame();
        Assert.True(Input.MouseDown(0));
    }

    [Fact]
    public void Keys_keep_short_strokes_and_let_go_with_the_focus()
    {
        PushedInput.Press(Key.F5);
        PushedInput.Key(Key.D, true);
        Frame();
        // A short key stroke is down and up in the same frame, unlike a mouse click, which is
        // spread over two.
        Assert.True(Input.KeyDown(Key.F5) && Input.KeyUp(Key.F5) && Input.KeyHeld(Key.D) && Input.AnyKeyDown);
        PushedInput.Button(new(5, 5), true);
        Frame();
        PushedInput.Focus(false);
        Frame();
        Assert.True(Input.KeyUp(Key.D) && !Input.KeyHeld(Key.D) && Input.MouseUp(0));
        // Losing the focus cancels the touch instead of ending it, and the frame after that drops
        // it.
        Assert.Equal(TouchPhase.Cancelled, Input.Touches[0].Phase);
        Frame();
        Assert.Equal(0, Input.TouchCount);
    }

    [Fact]
    public void Text_reaches_the_field_that_has_the_focus_whole()
    {
        PushedInput.Type("lost");
        Frame();
        // Text typed before TextInput.Start is dropped and not kept for the next field.
        Assert.Equal("", TextInput.Typed);
        TextInput.Start();
        PushedInput.Compose("zhong");
        Frame();
        Assert.Equal("zhong", TextInput.Composition);
        PushedInput.Type("中");
        PushedInput.Type("国😀");
        PushedInput.Press(Key.A, control: true);
        Frame();
        // Both pieces typed in one frame are joined, the emoji with its two UTF-16 units stays
        // whole, and the finished text clears the composition.
        Assert.Equal(("中国😀", ""), (TextInput.Typed, TextInput.Composition));
        Assert.Equal([new KeyStroke(Key.A, false, true)], TextInput.Strokes);
    }
}
