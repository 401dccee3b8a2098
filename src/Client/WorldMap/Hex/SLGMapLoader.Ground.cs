using kq.city;
using kq.res;

namespace kq.ui.view;

/// <summary>The ground: one mesh for each block of about a screen, and the nine blocks around the centre.</summary>
public partial class SLGMapLoader
{
    const string AtlasBundle = "atlas/slg.vaskel";

    /// <summary>The upward direction of ground pictures, which lean towards the camera by 45 degrees.</summary>
    static readonly Vector3 leaning = Vector3.Normalize(new(0, 1, 1));

    /// <summary>The nine ground blocks around the centre; null for a block without cells.</summary>
    readonly Dictionary<(int X, int Y), GroundBlock?> staticObjs = [];

    /// <summary>The sprites by name; null for one that could not be loaded.</summary>
    readonly Dictionary<string, Sprite?> atlasCache = [];

    /// <summary>Only the first cell whose ground has no sprite is logged.</summary>
    bool hasLoggedInvalidId;
    int BLOCK_WIDTH = 1;
    int BLOCK_HEIGHT = 1;
    (int X, int Y)? blockPos;
    float IMG_SCALE = 1.4f;
    float cellImageSize = 566;
    Material? matTemp;
    Material? matObj;

    /// <summary>Sets the map units per pixel, and the side of a whole ground picture in pixels, for pictures built from now on.</summary>
    public void SetImageConfig(float scale, float cellImgSize)
    {
        IMG_SCALE = scale;
        cellImageSize = cellImgSize;
    }

    /// <summary>
    /// Returns the size of a sprite's packed part, and its centre relative to that of the whole picture, in the pixels that scripts count.
    /// </summary>
    static (Vector2 Size, Vector2 Centre) PackedPart(Sprite sprite, float wholeSize)
    {
        float fineness = TileSprites.PixelSize(sprite).X / sprite.Size.X;
        var size = new Vector2(sprite.TextureRect.Width, sprite.TextureRect.Height) * fineness;
        return (size, size / 2 + sprite.TextureOffset * fineness - new Vector2(wholeSize / 2));
    }

    /// <summary>Sets the block size to one screen of the map.</summary>
    void CalcRange()
    {
        var leftBottom = PointOn(mapCamera.ViewportToRay(Vector2.Zero), trans) ?? default;
        var rightTop = PointOn(mapCamera.ViewportToRay(Vector2.One), trans) ?? default;
        AddMarker("leftbottom", leftBottom);
        AddMarker("righttop", rightTop);
        AddMarker("center", center);
        BLOCK_WIDTH = Math.Max(1, (int)MathF.Ceiling((rightTop.X - center.X) * 2 / SLGUtil.unitX));
        BLOCK_HEIGHT = Math.Max(1, (int)MathF.Ceiling((rightTop.Z - leftBottom.Z) / SLGUtil.unitZ));
        LoggerHelper.Debug($"hex map block size:{BLOCK_WIDTH},{BLOCK_HEIGHT}");
    }

    void AddMarker(string name, Vector3 position)
    {
        var marker = new GameObject(name).Transform;
        marker.SetParent(trans, false);
        marker.LocalPosition = position;
    }

    void UpdateBlocks()
    {
        var middle = (X: logicCenter.X / BLOCK_WIDTH, Y: logicCenter.Y / BLOCK_HEIGHT);
        if (blockPos == middle)
            return;
        blockPos = middle;
        foreach (var (place, block) in staticObjs)
        {
            if (Math.Abs(place.X - middle.X) <= 1 && Math.Abs(place.Y - middle.Y) <= 1)
                continue;
            block?.Destroy();
            staticObjs.Remove(place);
        }
        for (int x = middle.X - 1; x <= middle.X + 1; x++)
        for (int y = middle.Y - 1; y <= middle.Y + 1; y++)
            if (!staticObjs.ContainsKey((x, y)))
                staticObjs[(x, y)] = CreateBlock(x, y);
    }

    GroundBlock? CreateBlock(int blockX, int blockY)
    {
        foreach (var (x, y) in SLGUtil.CellsOfBlock(blockX, blockY, BLOCK_WIDTH, BLOCK_HEIGHT, files!.Width))
            if (files.GroundAt(x, y) is not 0 and var id)
                GenerateCell(x, y, id.ToString());
        if (lists.VertexCount == 0)
            return null;
        var mesh = lists.MoveInto(new Mesh());
        return new GroundBlock(MeshLists.Show($"block_{blockX}_{blockY}", trans, mesh, matObj, GroundOrder), mesh);
    }

    void GenerateCell(int x, int y, string id)
    {
        if (LoadSprite(id) is not { } sprite)
        {
            if (!hasLoggedInvalidId)
                LoggerHelper.Error("invalid sprite id:" + id);
            hasLoggedInvalidId = true;
            return;
        }
        if ((matObj ??= MaterialFor(sprite)) == null)
            return;
        var (size, centre) = PackedPart(sprite, cellImageSize);
        // lift the picture along the camera's axis, so that it does not sink into the plane as it leans
        float lift = IMG_SCALE * (size.Y / 2 - centre.Y) * 0.8f;
        var position = SLGUtil.gridToReal(x, y) + new Vector3(centre.X, lift, -lift) + leaning * centre.Y;
        lists.AddQuad(position, Vector3.UnitX * size.X * IMG_SCALE / 2, leaning * size.Y * IMG_SCALE / 2, sprite.OuterUv);
    }

    Sprite? LoadSprite(string name)
    {
        if (!atlasCache.TryGetValue(name, out var sprite))
            atlasCache[name] = sprite = AssetLoader2.Instance?.loadUIObject(AtlasBundle, name, typeof(Sprite)) as Sprite;
        return sprite;
    }

    /// <summary>A copy of the template material that draws the sprite's texture; null without a template.</summary>
    Material? MaterialFor(Sprite sprite)
    {
        if (matTemp == null)
            return null;
        var material = matTemp.Clone();
        material.MainTexture = sprite.Texture;
        if (sprite.AlphaTexture != null)
            material.SetTexture("_AlphaTex", sprite.AlphaTexture);
        else
            material.Shader = AssetLoader2.Instance?.FindShader("Unlit/Transparent");
        return material;
    }

    sealed record GroundBlock(GameObject Shown, Mesh Mesh)
    {
        public void Destroy()
        {
            EngineObject.Destroy(Shown);
            EngineObject.Destroy(Mesh);
        }
    }
}
