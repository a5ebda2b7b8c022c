using System.Text.Json;
using Packer.Landscape;

namespace Packer.Sources;

/// <summary>Scenes: { "land": "valley.land", "objects": [ … ] }. With a land, things can stand on its ground.</summary>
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

        var tree = new TreeSource(source);
        var roots = tree.ReadRoots(objects.EnumerateArray(), "GameObject");
        if (json.TryGetProperty("land", out var land)) new Footing(Ground.Of(new RecipeContext(source), land.ToString()), tree.Standing).Settle(roots);
        else if (tree.Standing.Count > 0) source.Report("a position without height needs a \"land\" to stand on.");
        if (source.IsSound) NavigationBaker.Bake(roots);
        var asset = new AssetWriter();
        TreeWriter.Write(roots, asset);
        source.Add(source.Name, "scene", asset);
    }
}
