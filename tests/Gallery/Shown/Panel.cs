/*
 * Supplies the palette and the building blocks from which the gallery scenes assemble their
 * interface. A scene calls Open for the camera, canvas and event system, then hangs elements below
 * the returned rectangle. Box, Label and Button all place themselves through Element, so they
 * share its coordinates, with y growing downwards. Boxes draw one rounded sprite, which is made on
 * first use and kept in a static field.
 */
using System.Numerics;
using Engine;

namespace Gallery.Shown;

/// <summary>Builds interface elements as templates would describe them.</summary>
static class Panel
{
    public static readonly Color Ink = new(0.16f, 0.12f, 0.1f);
    public static readonly Color Paper = new(0.96f, 0.91f, 0.8f);
    public static readonly Color Red = new(0.66f, 0.17f, 0.13f);
    public static readonly Color Gold = new(0.85f, 0.66f, 0.3f);
    public static readonly Color Shade = new(0.86f, 0.79f, 0.66f);

    static Sprite? card;

    /// <summary>A rounded rectangle with borders that keep their size.</summary>
    public static Sprite Card => card != null ? card : card = RoundedSquare();

    /// <summary>Makes the interface camera and returns its canvas, 640 units high.</summary>
    public static RectTransform Open()
    {
        // A size of 3.2 is half the view's height, so 6.4 world units match 640 canvas units: 100
        // canvas units to one world unit.
        var camera = new GameObject("CameraUI").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.OrthographicSize = 3.2f;
        camera.Background = Shade;
        var root = GameObject.NewElement("UIRoot");
        var canvas = root.AddComponent<Canvas>();
        canvas.Camera = camera;
        canvas.ReferenceHeight = 640;
        root.AddComponent<GraphicRaycaster>();
        new GameObject("EventSystem").AddComponent<EventSystem>();
        return root.Rect!;
    }

    /// <summary>Adds an element. The position is counted from the upper left corner of the parent.</summary>
    public static RectTransform Element(Transform parent, string name, float x, float y, float width, float height)
    {
        var rect = GameObject.NewElement(name, parent).Rect!;
        // The pivot is set before the insets, which are worked out from it; a caller that changes
        // it later must also put the element back in place.
        rect.Pivot = new(0, 1);
        rect.SetInset(RectEdge.Left, x, width);
        rect.SetInset(RectEdge.Top, y, height);
        return rect;
    }

    public static Image Box(Transform parent, string name, float x, float y, float width, float height, Color color)
    {
        var image = Element(parent, name, x, y, width, height).GameObject.AddComponent<Image>();
        image.Sprite = Card;
        image.Type = ImageType.Sliced;
        image.Color = color;
        return image;
    }

    public static Text Label(
        Transform parent,
        string text,
        float x,
        float y,
        float width,
        float height,
        int size,
        Color? color = null,
        TextAlignment alignment = TextAlignment.MiddleLeft
    )
    {
        var label = Element(parent, "Text", x, y, width, height).GameObject.AddComponent<Text>();
        label.text = text;
        label.FontSize = size;
        label.Color = color ?? Ink;
        label.Alignment = alignment;
        // Text lets the pointer through, so a press on a caption reaches the box behind it.
        label.RaycastTarget = false;
        return label;
    }

    public static Button Button(Transform parent, string text, float x, float y, float width, float height, Color? color = null)
    {
        // The text serves as both object name and caption.
        var box = Box(parent, text, x, y, width, height, color ?? Red);
        var label = Label(box.Transform, text, 0, 0, width, height, 24, Paper, TextAlignment.MiddleCenter);
        // Stretching replaces the fixed size, so the caption stays centred if the box is resized.
        label.Rect.Stretch();
        return box.GameObject.AddComponent<Button>();
    }

    static Sprite RoundedSquare()
    {
        const int size = 32;
        const int radius = 10;
        var pixels = new byte[size * size * 4];
        for (int y = 0; y < size; y++)
        for (int x = 0; x < size; x++)
        {
            // Distance from the pixel's centre to the inner square whose corners are the centres
            // of the rounding; it is 0 along the straight edges and in the middle. For x = 2 it is
            // 7.5, for x = 16 it is 0.
            float dx = Math.Max(0, Math.Max(radius - x - 0.5f, x + 0.5f - size + radius));
            float dy = Math.Max(0, Math.Max(radius - y - 0.5f, y + 0.5f - size + radius));
            // Coverage falls from 1 to 0 over one pixel at the rim, which smooths the curve. Pixel
            // (2, 3) lies 9.92 from the centre of the rounding and gets 0.58, an alpha of 146;
            // pixel (0, 0) lies 13.4 away and gets 0.
            float inside = Math.Clamp(radius - MathF.Sqrt(dx * dx + dy * dy) + 0.5f, 0, 1);
            int i = (y * size + x) * 4;
            // The colour stays white and the shape lives in alpha alone, so the tint of an image
            // shows unchanged.
            pixels[i] = pixels[i + 1] = pixels[i + 2] = 255;
            pixels[i + 3] = (byte)(inside * 255);
        }
        var texture = new Texture2D(size, size);
        texture.SetPixels(0, 0, size, size, pixels);
        texture.Apply();
        // The border of 11 covers the radius and one pixel more, leaving 10 of 32 pixels to
        // stretch between the corners.
        return new Sprite(texture, new(0, 0, size, size), new(0.5f, 0.5f), 100, new Vector4(radius + 1));
    }
}
