/*
 * Rasterises a model in software at four times the target's resolution in both directions and
 * blends the shrunken result onto the target. Paint places the joints, turns and tilts each face,
 * drops those that look away, picks a shade, and hands triangles to Fill, which keeps the nearest
 * colour per sample. Merge then averages the samples. The buffers live for one call, so models
 * painted one after another cover each other in the order of the calls.
 */
using System.Numerics;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>Draws block models on the processor: parallel view, depth buffer, one sun from the upper left, three flat steps of light.</summary>
public static class BlockPainter
{
    const int Fine = 4;
    static readonly Vector3 sun = Vector3.Normalize(new(-0.72f, 0.55f, -0.42f));

    /// <summary>The model turned by yaw about its height and seen from above by pitch; (x, y) of the picture is where its origin stands.</summary>
    public static void Paint(SKBitmap target, BlockModel model, float x, float y, float scale, float yaw, float pitch, SKColor ink)
    {
        int w = target.Width * Fine,
            h = target.Height * Fine;
        var depth = new float[w * h];
        Array.Fill(depth, float.PositiveInfinity);
        // Zero means that nothing was drawn here; Merge tells covered samples by their alpha.
        var color = new uint[w * h];
        var turn = Matrix4x4.CreateRotationY(yaw * (MathF.PI / 180));
        // the sun stands still while the model turns; the camera only tilts
        var tilt = Matrix4x4.CreateRotationX(-pitch * (MathF.PI / 180));
        var places = new Dictionary<string, Vector3>();
        foreach (var joint in model.Joints)
        {
            // Offsets add up along the chain of joints, which works because parents come first; a
            // parent not yet seen counts as the origin.
            var place = joint.At + (joint.Parent != null ? places.GetValueOrDefault(joint.Parent) : default);
            places[joint.Name] = place;
            foreach (var face in joint.Faces)
            {
                var normal = Vector3.TransformNormal(face.Normal, turn);
                // The viewer looks along +z, so a face is visible only if its normal points to -z.
                // This is also what leaves just the far side of the ink shell.
                if (Vector3.TransformNormal(normal, tilt).Z >= 0)
                    continue;
                // Measured before the tilt, so the shades do not change with the pitch. Unturned,
                // the left (0.72) and the top (0.55) keep their colour, the front (0.42) gets the
                // middle shade, and the right (-0.72) the dark one.
                float light = Vector3.Dot(normal, sun);
                var c =
                    face.Hull ? ink
                    : light > 0.45f ? face.Color
                    : Palette.Mix(face.Color, ink, light > 0 ? 0.2f : 0.4f);
                var points = new Vector3[face.Corners.Length];
                for (int i = 0; i < points.Length; i++)
                {
                    var v = Vector3.Transform(Vector3.Transform(place + face.Corners[i], turn), tilt);
                    // The picture counts y downwards and the model upwards, hence the minus.
                    points[i] = new((x + v.X * scale) * Fine, (y - v.Y * scale) * Fine, v.Z);
                }
                // A fan around the first corner, which needs convex faces.
                for (int i = 2; i < points.Length; i++)
                    Fill(points[0], points[i - 1], points[i], (uint)c);
            }
        }
        Merge(target, color, w);

        void Fill(Vector3 a, Vector3 b, Vector3 c, uint value)
        {
            // Twice the signed area. Dividing by it makes the weights positive inside for either
            // winding; slivers are skipped, as the division would blow up.
            float area = (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
            if (MathF.Abs(area) < 1e-6f)
                return;
            int x0 = Math.Max(0, (int)MathF.Min(a.X, MathF.Min(b.X, c.X))),
                x1 = Math.Min(w - 1, (int)MathF.Max(a.X, MathF.Max(b.X, c.X)) + 1);
            int y0 = Math.Max(0, (int)MathF.Min(a.Y, MathF.Min(b.Y, c.Y))),
                y1 = Math.Min(h - 1, (int)MathF.Max(a.Y, MathF.Max(b.Y, c.Y)) + 1);
            for (int py = y0; py <= y1; py++)
            for (int px = x0; px <= x1; px++)
            {
                // Samples are taken at the middle of each small pixel.
                float fx = px + 0.5f,
                    fy = py + 0.5f;
                // The weights of a and b; c has the rest. In a parallel view depth is linear
                // across the triangle, so the same weights give the exact z.
                float u = ((b.X - fx) * (c.Y - fy) - (b.Y - fy) * (c.X - fx)) / area;
                float v = ((c.X - fx) * (a.Y - fy) - (c.Y - fy) * (a.X - fx)) / area;
                if (u < 0 || v < 0 || u + v > 1)
                    continue;
                float z = u * a.Z + v * b.Z + (1 - u - v) * c.Z;
                int at = py * w + px;
                // Smaller is nearer. At equal depth the face drawn first stays.
                if (z >= depth[at])
                    continue;
                depth[at] = z;
                color[at] = value;
            }
        }
    }

    /// <summary>Shrinks the fine picture and lays it over the target.</summary>
    static void Merge(SKBitmap target, uint[] fine, int width)
    {
        using var layer = new SKBitmap(new SKImageInfo(target.Width, target.Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        var pixels = new byte[target.Width * target.Height * 4];
        for (int y = 0; y < target.Height; y++)
        for (int x = 0; x < target.Width; x++)
        {
            uint r = 0,
                g = 0,
                b = 0,
                n = 0;
            for (int j = 0; j < Fine; j++)
            for (int i = 0; i < Fine; i++)
            {
                uint c = fine[(y * Fine + j) * width + x * Fine + i];
                if (c >> 24 == 0)
                    continue;
                r += c >> 16 & 255;
                g += c >> 8 & 255;
                b += c & 255;
                n++;
            }
            int at = (y * target.Width + x) * 4;
            // Dividing by all 16 samples, not by the covered ones, gives premultiplied colour.
            // With 8 samples of red 200, red is 1600 / 16 = 100 and alpha 8 * 255 / 16 = 127.
            const int all = Fine * Fine;
            (pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]) = (
                (byte)(r / all),
                (byte)(g / all),
                (byte)(b / all),
                (byte)(n * 255 / all)
            );
        }
        System.Runtime.InteropServices.Marshal.Copy(pixels, 0, layer.GetPixels(), pixels.Length);
        using var canvas = new SKCanvas(target);
        canvas.DrawBitmap(layer, 0, 0, SKSamplingOptions.Default, null);
    }
}
