namespace kq.city;

/// <summary>What a <see cref="TileLayer"/> needs of the map that it belongs to.</summary>
public interface ITileMap
{
    DiamondGrid Grid { get; }

    /// <summary>Pixels per map unit.</summary>
    float SpriteScale { get; }

    Transform? GetLayerParent();

    Transform? GetTilePoolParent();
}
