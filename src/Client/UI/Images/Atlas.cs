/// <summary>A fixed set of sprites, found by name.</summary>
[Authored]
public partial class Atlas : Component
{
    public List<Sprite> sprites = [];
    Dictionary<string, Sprite>? spriteDict;

    /// <summary>Returns the sprite of this name, the last one when several share the name.</summary>
    public Sprite? GetSprite(string name)
    {
        if (spriteDict == null)
        {
            spriteDict = [];
            foreach (var sprite in sprites)
                if (sprite != null)
                    spriteDict[sprite.Name] = sprite;
        }
        return spriteDict.GetValueOrDefault(name);
    }
}
