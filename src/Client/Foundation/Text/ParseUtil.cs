/*
 * JSON is written with one of two shared option sets that differ only in indentation, and Lua
 * tables in it go through LuaTableJson. XML uses a serializer for the type that the caller passes,
 * so reading needs the type used for writing.
 */
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Xml.Serialization;

namespace KX.Utility;

/// <summary>Serializes objects to JSON or XML, and reads them from XML.</summary>
[Exposed]
public static class ParseUtil
{
    private static readonly UTF8Encoding utf8 = new(encoderShouldEmitUTF8Identifier: false);
    private static readonly JsonSerializerOptions compact = CreateJsonForm(indented: false);
    private static readonly JsonSerializerOptions pretty = CreateJsonForm(indented: true);

    [Exposed]
    public static string ToJson(object? obj, bool isPrettyPrint = false) => JsonSerializer.Serialize(obj, isPrettyPrint ? pretty : compact);

    [Exposed]
    public static string ToXML(object obj, Type type)
    {
        using var stream = new MemoryStream();
        using var writer = new StreamWriter(stream, utf8);
        new XmlSerializer(type).Serialize(writer, obj);
        // The serializer has flushed the writer by now. The buffer can be longer than its content,
        // hence the explicit length.
        return utf8.GetString(stream.GetBuffer(), 0, (int)stream.Length);
    }

    [Exposed]
    public static object? LoadFromXML(string data, Type type) => new XmlSerializer(type).Deserialize(new StringReader(data));

    /// <summary>
    /// Public fields are included explicitly, since the JSON serializer skips them by default.
    /// </summary>
    private static JsonSerializerOptions CreateJsonForm(bool indented) => new()
    {
        IncludeFields = true,
        WriteIndented = indented,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        Converters = { new LuaTableJson() },
    };
}
