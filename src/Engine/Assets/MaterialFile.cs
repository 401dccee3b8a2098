/*
 * Turns the root element of a material file into a Material. Build finds the shader first, because
 * the material is made from it, then hands each attribute to Set, which applies it or returns
 * false. Build reports a refused attribute with the line of the root element. Textures come from
 * the caller's lookup.
 */
namespace Engine;

/// <summary>
/// Reads a material file: the shader, optionally queue and keywords, and each property under its own name. The form of a value tells its
/// type: <c>&lt;material shader="Custom/role" queue="2450" _MainTex="@role/lin_ze:skin" _Color="#ffffff" _ClipRect="0,0,1,1"
/// _Alpha="1"/&gt;</c>
/// </summary>
internal static class MaterialFile
{
    public static Material Build(SourceFile file, XmlNode root, Func<string, Type, EngineObject?> assets)
    {
        var shader = Shader.Find(root["shader"] ?? "");
        if (shader is null)
            file.Fault(root.Line, $"there is no shader {root["shader"]}");
        var material = new Material(shader);
        foreach (var (name, value) in root.Attributes)
            if (!Set(material, name, value, assets))
                file.Fault(root.Line, $"{name}=\"{value}\" has no meaning in a material");
        return material;
    }

    static bool Set(Material material, string name, string value, Func<string, Type, EngineObject?> assets)
    {
        // Build has used this attribute already; true keeps it from being reported as unknown.
        if (name == "shader")
            return true;
        if (name == "keywords")
        {
            foreach (string word in value.Split(' ', StringSplitOptions.RemoveEmptyEntries))
                material.SetKeyword(word, true);
            return true;
        }
        if (name == "queue")
        {
            if (!int.TryParse(value, out int queue))
                return false;
            material.RenderQueue = queue;
            return true;
        }
        if (!name.StartsWith('_'))
            return false;
        // The first form that fits wins, and a list must have the exact count: "1" becomes a
        // float, "0,0,1,1" a vector. A reference that yields no Texture sets null and still counts
        // as understood.
        if (value.StartsWith('@'))
            material.SetTexture(name, assets(value, typeof(Texture)) as Texture);
        else if (Color.TryParse(value.StartsWith('#') ? value : "", out var color))
            material.SetColor(name, color);
        else if (ValueReader.Numbers(value, 1) is [var number])
            material.SetFloat(name, number);
        else if (ValueReader.Numbers(value, 4) is [var x, var y, var z, var w])
            material.SetVector(name, new(x, y, z, w));
        else if (ValueReader.Numbers(value, 2) is [var u, var v] && name.EndsWith(".scale"))
            material.SetTextureScale(name[..^6], new(u, v));
        else if (ValueReader.Numbers(value, 2) is [var du, var dv] && name.EndsWith(".offset"))
            material.SetTextureOffset(name[..^7], new(du, dv));
        else
            return false;
        return true;
    }
}
