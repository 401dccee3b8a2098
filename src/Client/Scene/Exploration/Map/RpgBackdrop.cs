using System.Globalization;
using kq.res;

namespace rpg;

/// <summary>The picture of a flat exploration map, which comes in square pieces named "NAME_row_column", counted from 1.</summary>
/// <param name="Size">The picture's size in world units.</param>
sealed record RpgBackdrop(string Name, int Columns, int Rows, Vector2 Size)
{
    const float PieceSide = 5.12f;

    /// <summary>Each piece lies over its neighbours by a pixel, so that no seam shows.</summary>
    const float Overlap = 0.01f;

    /// <summary>Returns the backdrop, or null unless the texts read "columns,rows" and "width,height" in pixels.</summary>
    public static RpgBackdrop? Parse(string name, string pieces, string pixels)
    {
        if (Pair(pieces) is not { X: >= 1, Y: >= 1 } counts || Pair(pixels) is not { } size)
            return null;
        return new RpgBackdrop(name, (int)counts.X, (int)counts.Y, size / RpgMapTools.PixelsPerUnit);
    }

    /// <summary>
    /// Loads the pieces and puts them below the backdrop as copies of the template; one that fails stays empty. Nothing happens when the
    /// backdrop is gone by then.
    /// </summary>
    public void Load(SpriteRenderer backdrop, SpriteRenderer template, Action placed)
    {
        backdrop.Sprite = null;
        backdrop.Size = Size;
        var sprites = new Sprite?[Columns * Rows];
        int outstanding = sprites.Length;
        foreach (int index in Enumerable.Range(0, sprites.Length))
        {
            string piece = $"{Name}_{index / Columns + 1}_{index % Columns + 1}";
            AssetLoader2.Instance?.LoadUIAsync($"rpgmap/{Name}.vaskel", piece, typeof(Sprite), (sprite, _) => OnPiece(index, sprite));
        }

        void OnPiece(int index, EngineObject? sprite)
        {
            sprites[index] = sprite as Sprite;
            if (--outstanding > 0 || backdrop == null)
                return;
            for (int i = 0; i < sprites.Length; i++)
                Place(GameObject.Instantiate(template.GameObject, backdrop.Transform), sprites[i], i);
            placed();
        }
    }

    static Vector2? Pair(string text) =>
        text.Split(',') is [var first, var second, ..]
        && float.TryParse(first, CultureInfo.InvariantCulture, out float x)
        && float.TryParse(second, CultureInfo.InvariantCulture, out float y)
            ? new Vector2(x, y)
            : null;

    void Place(GameObject piece, Sprite? sprite, int index)
    {
        var fromCorner = new Vector2(index % Columns, index / Columns) * (PieceSide - Overlap) + new Vector2(PieceSide / 2);
        piece.Name = index.ToString(CultureInfo.InvariantCulture);
        piece.GetComponent<SpriteRenderer>()!.Sprite = sprite;
        piece.Transform.LocalScale = Vector3.One;
        piece.Transform.LocalPosition = new Vector3(fromCorner.X - Size.X / 2, Size.Y / 2 - fromCorner.Y, 0);
        piece.SetActive(true);
    }
}
