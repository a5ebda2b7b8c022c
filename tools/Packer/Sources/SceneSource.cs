using System.Text.Json;
using Crafts.Landscape;

namespace Packer.Sources;

/// <summary>Scenes: { "land": "valley.land", "with": [ … ], "objects": [ … ] }.</summary>
/// <remarks>
/// With a land, things can stand on its ground. The scenes named in "with" are shown together with this one: what stands in
/// them is in the way on this one's navigation mesh too.
/// </remarks>
internal sealed class SceneSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".scene"];

    public override IReadOnlyList<string> Kinds => ["scene"];

    public override void Pack(Source source)
    {
        var json = source.ReadJson();
        var roots = ReadRoots(source, json);
        var others = json.TryGetProperty("with", out var with) ? with.EnumerateArray().SelectMany(path => ReadOther(source, path.ToString())).ToArray() : [];
        if (source.IsSound) NavigationBaker.Bake(roots, others);
        var asset = new AssetWriter();
        TreeWriter.Write(roots, asset);
        source.Add(source.Name, "scene", asset);
    }

    private static IReadOnlyList<StoredObject> ReadOther(Source source, string path) => source.Open(path) is { } other ? ReadRoots(other, other.ReadJson()) : [];

    private static IReadOnlyList<StoredObject> ReadRoots(Source source, JsonElement json)
    {
        if (!json.TryGetProperty("objects", out var objects) || objects.ValueKind != JsonValueKind.Array)
        {
            source.Report("it needs a list of \"objects\".");
            return [];
        }

        var tree = new TreeSource(source);
        var roots = tree.ReadRoots(objects.EnumerateArray(), "GameObject");
        if (json.TryGetProperty("land", out var land)) new Footing(Ground.Of(new SourceContext(source), land.ToString()), tree.Standing).Settle(roots);
        else if (tree.Standing.Count > 0) source.Report("a position without height needs a \"land\" to stand on.");
        return roots;
    }
}
