using System.Text.Json;
using Engine.Animation;
using Engine.Assets.Kinds;

namespace Packer.Sources;

/// <summary>Data assets: { "type": "SmokeEffectData", and its values }, or a recipe that generates one.</summary>
internal class DataSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".asset"];

    public override IReadOnlyList<string> Kinds => ["data"];

    public override void Pack(Source source)
    {
        var json = source.ReadJson();
        if (json.TryGetProperty("recipe", out _))
        {
            if (source.Make(json, typeof(DataAsset)) is { } made) source.Add(source.Name, made);
            return;
        }

        if (FindType(json, source) is not { } type) return;
        var values = new SourceValues(source).ReadMembers(json, type, "type");
        var asset = new AssetWriter();
        DataAssetKind.Write(type, values, asset);
        source.Add(source.Name, "data", asset, StoredTypeNames.Of(type));
    }

    /// <summary>Returns the class of a file's values; null for a recipe, and for an unknown class, which is reported.</summary>
    public Type? FindType(Source source) => source.ReadJson() is var json && json.TryGetProperty("recipe", out _) ? null : FindType(json, source);

    protected virtual Type? FindType(JsonElement json, Source source)
    {
        if (json.TryGetProperty("type", out var name)) return source.FindType(name.ToString(), typeof(DataAsset));
        source.Report("it needs a \"type\": the class of its values.");
        return null;
    }
}

/// <summary>Animator controllers: parameters, layers and their states.</summary>
internal sealed class ControllerSource : DataSource
{
    public override IReadOnlyList<string> Extensions => [".controller"];

    protected override Type FindType(JsonElement json, Source source) => typeof(AnimatorController);
}
