using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Nimbrel.Vantkit;

/// <summary>A record that the account kit sends or takes as JSON.</summary>
public abstract class JsonSerializable
{
    /// <summary>Chinese text stays readable.</summary>
    private static readonly JsonSerializerOptions plain = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>The values by the names of the kit.</summary>
    public JsonObject WireJsonDict => JsonInfo.GetInfo(this).Write(this, withWireKeys: true);

    /// <summary>The values by the names of the fields, as scripts know them.</summary>
    public JsonObject JsonDict => JsonInfo.GetInfo(this).Write(this, withWireKeys: false);

    public static T Read<T>(string json) where T : JsonSerializable, new()
    {
        var record = new T();
        record.Fill(json);
        return record;
    }

    /// <summary>Takes what the text holds; all other fields stay as they are.</summary>
    public void Fill(string json) => Fill(JsonElement.Parse(json));

    public void Fill(JsonElement json)
    {
        if (json.ValueKind != JsonValueKind.Object) throw new JsonException($"{GetType().Name} can't be read from {json.ValueKind}.");
        JsonInfo.GetInfo(this).Read(json, this);
    }

    /// <summary>The text that the kit understands.</summary>
    public override string ToString() => WireJsonDict.ToJsonString(plain);

    /// <summary>The text that scripts get.</summary>
    public string ToJsonString() => JsonDict.ToJsonString(plain);
}
