using System.Runtime.InteropServices;
using System.Text.Json;
using Crafts.Landscape;
using Engine.Navigation;

namespace Packer.Sources;

/// <summary>Scenes: { "land": "valley.land", "with": [ … ], "footholds": "land/valley.heights", "objects": [ … ] }.</summary>
/// <remarks>
/// With a "land", objects can be placed on its terrain. "with" lists scenes that are loaded together with this one, whose navigation mesh
/// includes their objects, too. "footholds" names a plain file for game servers, with the walkable heights: one number for each metre of the terrain,
/// row by row along x. NaN stands for positions that can't be reached on foot.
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
        var navigation = source.IsSound ? NavigationBaker.Bake(roots, others) : [];
        if (navigation.Count > 0 && json.TryGetProperty("footholds", out var file)) source.AddPlainFile(file.ToString(), PackWalkableHeights(navigation[0], LandOf(source, json).Plan));
        var asset = new AssetWriter();
        TreeWriter.Write(roots, asset);
        source.Add(source.Name, "scene", asset);
    }

    /// <summary>Returns one of a scene's root objects by name, or null.</summary>
    public static StoredObject? ReadObject(Source source, string name) => ReadRoots(source, source.ReadJson(), name).FirstOrDefault();

    private static byte[] PackWalkableHeights(NavigationMeshData navigation, LandPlan plan) =>
        MemoryMarshal.AsBytes(Array.ConvertAll(WalkableHeights.Find(navigation, (int)plan.Size + 1), static height => height ?? float.NaN).AsSpan()).ToArray();

    private static Ground LandOf(Source source, JsonElement json) => Ground.Of(new SourceContext(source), json.GetProperty("land").ToString());

    private static IReadOnlyList<StoredObject> ReadOther(Source source, string path) => source.Open(path) is { } other ? ReadRoots(other, other.ReadJson()) : [];

    /// <summary>Reads the root objects of a scene, and places them on its terrain.</summary>
    /// <param name="name">Reads only the objects of this name; null reads all.</param>
    private static IReadOnlyList<StoredObject> ReadRoots(Source source, JsonElement json, string? name = null)
    {
        if (!json.TryGetProperty("objects", out var objects) || objects.ValueKind != JsonValueKind.Array)
        {
            source.Report("it needs a list of \"objects\".");
            return [];
        }

        var tree = new TreeSource(source);
        var roots = tree.ReadRoots(objects.EnumerateArray().Where(item => name is null || (item.TryGetProperty("name", out var own) && own.ValueEquals(name))), "GameObject");
        if (json.TryGetProperty("land", out _)) new GroundSnapping(LandOf(source, json), tree.Standing).Settle(roots);
        else if (tree.Standing.Count > 0) source.Report("a position without height needs a \"land\".");
        return roots;
    }
}
