/*
 * Builds a binary glTF file in memory, so that tests can feed the model reader exact contents. Add
 * appends values to one shared buffer and returns an accessor index, which the caller puts into
 * the meshes, skins or animations it hands to Write. Write comes last: it describes the buffer in
 * JSON and joins header, JSON chunk and binary chunk.
 */
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;

namespace Engine.Tests;

/// <summary>Writes small binary glTF files by hand.</summary>
sealed class Glb
{
    readonly MemoryStream data = new();
    readonly List<object> views = [];
    readonly List<object> accessors = [];

    public int Add<T>(string type, int componentType, params T[] values)
        where T : unmanaged
    {
        // Aligns the start of the values to 4 bytes; this must precede the view below, which
        // records the current length as its offset.
        while (data.Length % 4 != 0)
            data.WriteByte(0);
        var bytes = MemoryMarshal.AsBytes(values.AsSpan());
        views.Add(
            new
            {
                buffer = 0,
                byteOffset = data.Length,
                byteLength = bytes.Length,
            }
        );
        data.Write(bytes);
        int width = type switch
        {
            "SCALAR" => 1,
            "VEC2" => 2,
            "VEC3" => 3,
            "VEC4" => 4,
            _ => 16,
        };
        int size = componentType switch
        {
            5126 or 5125 => 4,
            5123 => 2,
            _ => 1,
        };
        // The count is in elements, not numbers: 12 floats as VEC3 are 48 bytes, and 48 / 4 / 3 =
        // 4.
        accessors.Add(
            new
            {
                bufferView = views.Count - 1,
                componentType,
                type,
                count = bytes.Length / size / width,
            }
        );
        return accessors.Count - 1;
    }

    public int Floats(string type, params float[] values) => Add(type, 5126, values);

    /// <summary>
    /// Node 0 is the root of the scene, so the caller must list it first. Sections passed as null
    /// are left out.
    /// </summary>
    public byte[] Write(object nodes, object? meshes, object? skins = null, object? animations = null)
    {
        while (data.Length % 4 != 0)
            data.WriteByte(0);
        var parts = new Dictionary<string, object?>
        {
            ["asset"] = new { version = "2.0" },
            ["scene"] = 0,
            ["scenes"] = new[] { new { nodes = new[] { 0 } } },
            ["nodes"] = nodes,
            ["meshes"] = meshes,
            ["skins"] = skins,
            ["animations"] = animations,
            ["bufferViews"] = views,
            ["accessors"] = accessors,
            ["buffers"] = new[] { new { byteLength = data.Length } },
        };
        foreach (var (key, value) in parts.ToArray())
            if (value == null)
                parts.Remove(key);
        string text = JsonSerializer.Serialize(parts);
        // Chunk lengths must be multiples of 4, and JSON tolerates trailing spaces: 101 characters
        // become 104.
        text = text.PadRight((text.Length + 3) / 4 * 4);

        var file = new MemoryStream();
        var w = new BinaryWriter(file);
        w.Write("glTF"u8);
        w.Write(2);
        w.Write((int)(12 + 8 + text.Length + 8 + data.Length));
        w.Write(text.Length);
        w.Write("JSON"u8);
        w.Write(Encoding.ASCII.GetBytes(text));
        w.Write((int)data.Length);
        w.Write("BIN\0"u8);
        w.Write(data.ToArray());
        return file.ToArray();
    }
}
