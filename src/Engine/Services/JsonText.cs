using System.Text.Json;
using System.Text.Json.Nodes;

namespace Engine;

/// <summary>Reads JSON that comes from outside. Thread-safe.</summary>
public static class JsonText
{
    /// <summary>
    /// Parses a JSON object. Returns null when the text is no JSON object, or has half a surrogate pair in a key or a value. The whole text
    /// is decoded here, so that using the result cannot fail. People write such files: of two equal keys the later one counts.
    /// </summary>
    public static JsonObject? ReadObject(string text)
    {
        try
        {
            using var document = JsonDocument.Parse(text);
            return ToNode(document.RootElement) as JsonObject;
        }
        // half a pair is an ArgumentException when it stands in the text itself, an InvalidOperationException when it is escaped
        catch (Exception e) when (e is JsonException or ArgumentException or InvalidOperationException)
        {
            return null;
        }
    }

    static JsonNode? ToNode(JsonElement element) =>
        element.ValueKind switch
        {
            JsonValueKind.Object => ToObject(element),
            JsonValueKind.Array => new JsonArray([.. element.EnumerateArray().Select(ToNode)]),
            JsonValueKind.String => JsonValue.Create(element.GetString()),
            _ => JsonValue.Create(element.Clone()),
        };

    static JsonObject ToObject(JsonElement element)
    {
        var table = new JsonObject();
        foreach (var pair in element.EnumerateObject())
            table[pair.Name] = ToNode(pair.Value);
        return table;
    }
}
