using System.Text.Json;

namespace Packer.Sources;

/// <summary>Scenes: { "objects": [ … ] }.</summary>
internal sealed class SceneSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".scene"];

    public override IReadOnlyList<string> Kinds => ["scene"];

    public override void Pack(Source source)
    {
        var json = source.ReadJson();
        if (!json.TryGetProperty("objects", out var objects) || objects.ValueKind != JsonValueKind.Array)
        {
            source.Report("it needs a list of \"objects\".");
            return;
        }

        var roots = new TreeSource(source).ReadRoots(objects.EnumerateArray(), "GameObject");
        if (source.IsSound) NavigationBaker.Bake(roots);
        var asset = new AssetWriter();
        TreeWriter.Write(roots, asset);
        source.Add(source.Name, "scene", asset);
    }
}
