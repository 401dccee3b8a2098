namespace kq.city;

/// <summary>The sprites that stand for tiles and small objects. Spare ones wait as the children of an inactive pool object.</summary>
public static class TileSprites
{
    /// <summary>The pixels per unit that map files and offset tables count in, however fine a sprite is drawn.</summary>
    const float MapPixelsPerUnit = 100;

    /// <summary>Returns a spare sprite, which stays in the pool until the caller gives it another parent, or else a new one.</summary>
    public static SpriteRenderer Take(Transform? pool) =>
        pool != null && pool.ChildCount > 0 ? pool.GetChild(0).GameObject.GetOrAdd<SpriteRenderer>() : Create();

    public static SpriteRenderer Create() => new GameObject { Layer = Layers.SlgMap }.AddComponent<SpriteRenderer>();

    /// <summary>
    /// Returns a tile to the pool. A tile that is about to be destroyed is not pooled: its next use would leave a hole in the map.
    /// </summary>
    public static void GiveBack(GameObject? tile, Transform? pool)
    {
        if (tile is not { IsStaying: true })
            return;
        if (pool == null)
        {
            EngineObject.Destroy(tile);
            return;
        }
        tile.Transform.SetParent(pool, false);
        Restore(tile);
    }

    /// <summary>Makes a used sprite like a new one, so that ground never wears the look of the tree that it was before.</summary>
    public static void Restore(GameObject tile)
    {
        World.EndAllFor(tile);
        foreach (var component in tile.GetComponents<Component>())
            if (component is SpriteRenderer renderer)
                Restore(renderer);
            else
                EngineObject.DestroyImmediate(component);
        DropChildren(tile);
        tile.Transform.LocalPosition = Vector3.Zero;
        tile.Transform.LocalRotation = Quaternion.Identity;
        tile.Transform.LocalScale = Vector3.One;
        tile.SetActive(true);
    }

    /// <summary>The size of a sprite in the pixels that map files count.</summary>
    public static Vector2 PixelSize(Sprite sprite) => sprite.Size * MapPixelsPerUnit / sprite.PixelsPerUnit;

    /// <summary>
    /// Returns the offset from a cell's centre to its sprite's centre, in map units. Whatever the sprite's size, its lower left corner lies
    /// on the lower left corner of the cell's box.
    /// </summary>
    public static Vector2 OffsetInCell(Sprite? sprite, MapRecord map, float spriteScale) =>
        sprite == null ? default : (PixelSize(sprite) - new Vector2(map.tileWidth, map.tileHeight)) * 0.5f / spriteScale;

    /// <summary>Removes a tile's children: effects end, pooled copies go back to their own pools, and the rest is destroyed.</summary>
    static void DropChildren(GameObject tile)
    {
        if (tile.Transform.ChildCount == 0)
            return;
        tile.BroadcastMessage("OnDespawn");
        Transform[] children = [.. Enumerable.Range(0, tile.Transform.ChildCount).Select(tile.Transform.GetChild)];
        foreach (var child in children)
        {
            // Destroy waits for the end of the frame, and the tile may be reused before then: hide and detach the child now
            child.GameObject.SetActive(false);
            child.SetParent(null, false);
            EngineObject.Destroy(child.GameObject);
        }
    }

    static void Restore(SpriteRenderer renderer)
    {
        renderer.Sprite = null;
        renderer.SharedMaterial = null;
        renderer.Color = Color.White;
        renderer.FlipX = false;
        renderer.FlipY = false;
        renderer.Enabled = true;
    }
}
