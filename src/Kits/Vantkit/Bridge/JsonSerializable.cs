using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Nimbrel.Vantkit;

/// <summary>A record that is exchanged with the account kit as JSON.</summary>
public abstract class JsonSerializable
{
    /// <summary>JSON options that leave Chinese text unescaped, so that it stays readable.</summary>
    private static readonly JsonSerializerOptions plain = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>The record as a JSON object, with the property names that the account kit uses.</summary>
    public JsonObject WireJsonDict => JsonInfo.GetInfo(this).Write(this, withWireKeys: true);

    /// <summary>The record as a JSON object, with the C# names of the properties, which scripts use.</summary>
    public JsonObject JsonDict => JsonInfo.GetInfo(this).Write(this, withWireKeys: false);

    public static T Read<T>(string json) where T : JsonSerializable, new()
    {
        var record = new T();
        record.Fill(json);
        return record;
    }

    /// <summary>Sets the properties that the JSON text contains, except lists that are already set.</summary>
    public void Fill(string json) => Fill(JsonElement.Parse(json));

    public void Fill(JsonElement json)
    {
        if (json.ValueKind != JsonValueKind.Object) throw new JsonException($"{GetType().Name} can't be read from {json.ValueKind}.");
        JsonInfo.GetInfo(this).Read(json, this);
    }

    /// <summary>Returns the record as JSON text, with the property names that the account kit uses.</summary>
    public override string ToString() => WireJsonDict.ToJsonString(plain);

    /// <summary>Returns the record as JSON text, with the C# names of the properties, which scripts use.</summary>
    public string ToJsonString() => JsonDict.ToJsonString(plain);
}
