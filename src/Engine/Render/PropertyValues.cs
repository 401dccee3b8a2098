/*
 * Keeps vectors in two parallel arrays and textures in a list made on first use, so one id can
 * hold both a vector and a texture.
 */
namespace Engine;

/// <summary>Values by property id; so few that a linear search is the quickest.</summary>
internal sealed class PropertyValues
{
    int[] ids = new int[4];
    Vector4[] values = new Vector4[4];
    int count;
    List<(int Id, Texture? Texture)>? textures;

    public void Set(int id, Vector4 value)
    {
        // Searches only the first count ids, as the spare slots hold 0 and would match an id of 0.
        int i = Array.IndexOf(ids, id, 0, count);
        if (i < 0)
        {
            if (count == ids.Length)
            {
                // Both arrays grow together to stay parallel: a fifth id takes them from 4 slots
                // to 8.
                Array.Resize(ref ids, count * 2);
                Array.Resize(ref values, count * 2);
            }
            i = count++;
            ids[i] = id;
        }
        values[i] = value;
    }

    public bool TryGet(int id, out Vector4 value)
    {
        for (int i = 0; i < count; i++)
            if (ids[i] == id)
            {
                value = values[i];
                return true;
            }
        value = default;
        return false;
    }

    public void Set(int id, Texture? texture)
    {
        textures ??= [];
        textures.RemoveAll(t => t.Id == id);
        textures.Add((id, texture));
    }

    public Texture? GetTexture(int id)
    {
        // A destroyed texture reads as null, just like an id never set.
        if (textures != null)
            foreach (var t in textures)
                if (t.Id == id)
                    return t.Texture is { IsDestroyed: false } alive ? alive : null;
        return null;
    }

    public void CopyFrom(PropertyValues other)
    {
        // Copies the arrays, so later writes to either object don't reach the other.
        ids = [.. other.ids];
        values = [.. other.values];
        count = other.count;
        textures = other.textures == null ? null : [.. other.textures];
    }
}
