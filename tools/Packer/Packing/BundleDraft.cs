using System.IO.Enumeration;

namespace Packer.Packing;

/// <summary>A reference that must lead somewhere, and where in the sources it was made.</summary>
internal sealed record LinkDraft(AssetLink Link, string File, string Place);

/// <summary>A bundle while it is packed, with everything that went into it, so that the next run knows whether it is still right.</summary>
internal sealed class BundleDraft(Workshop shop, string name)
{
    private readonly Dictionary<EngineObject, LinkDraft> targets = new(ReferenceEqualityComparer.Instance);
    private readonly Dictionary<string, EngineObject?> made = [];
    private readonly HashSet<string> inputs = [];
    private readonly HashSet<NamedDigest> searches = [];
    private readonly HashSet<Type> types = [];
    private readonly HashSet<string> recipes = [];
    private readonly List<LinkDraft> links = [];
    private int mistakes;

    public List<PackedAsset> Assets { get; } = [];

    /// <summary>Plain files that are written together with the bundle.</summary>
    public Dictionary<string, byte[]> Beside { get; } = [];

    public bool IsSound => mistakes == 0;

    public byte[] Read(string path)
    {
        inputs.Add(path);
        return shop.Folder.Read(path);
    }

    public IReadOnlyList<string> List(string pattern)
    {
        searches.Add(Search(shop.Folder, pattern));
        return FilesOf(shop.Folder, pattern);
    }

    /// <summary>A digest of the files that a pattern finds now.</summary>
    public static NamedDigest Search(GameFolder folder, string pattern) => NamedDigest.Of(pattern, string.Join('\n', FilesOf(folder, pattern)));

    /// <summary>Adds the assets of a file.</summary>
    public void Pack(string file)
    {
        var source = new Source(shop, this, file);
        if (SourceKinds.Find(file) is not { } kind)
        {
            source.Report($"nothing is known about {Path.GetExtension(file)} files. A rule in {BundleRules.FileName} can say \"copy\" or \"ignore\".");
            return;
        }

        try
        {
            kind.Pack(source);
        }
        catch (Exception exception)
        {
            source.Report($"it can't be packed: {exception}");
        }
    }

    public BundleRecord CreateRecord(string[] files, ListedFile packed) => new(
        packed, files, [.. inputs.Order(StringComparer.Ordinal)], [.. searches], [.. types.Select(TypeDigest.Of)], [.. recipes.Select(shop.Recipes.DigestOf)],
        [.. Assets.Select(asset => new AssetLink(name, asset.Name, asset.Kind))], [.. links], [.. Beside.Keys]);

    public void Uses(Type type) => types.Add(type);

    public void Follows(Type recipe) => recipes.Add(recipe.FullName!);

    public void Report(string file, string place, string message)
    {
        mistakes++;
        shop.Mistakes.Add(file, place, message);
    }

    /// <summary>Makes something once: what has the same key is the same asset within the bundle.</summary>
    public T? Make<T>(string key, Func<T?> make) where T : EngineObject
    {
        if (made.TryGetValue(key, out var known)) return (T?)known;
        var fresh = make();
        made[key] = fresh;
        return fresh;
    }

    public void Remember(EngineObject target, LinkDraft link) => targets[target] = link;

    public void Add(Source source, string assetName, string kind, AssetWriter asset, string typeName)
    {
        if (Assets.Exists(other => other is not null && other.Kind == kind && other.Name.Equals(assetName, StringComparison.OrdinalIgnoreCase)))
        {
            Report(source.Path, "", $"{name} already has a {kind} called {assetName}.");
            return;
        }

        // The asset itself goes first; those that were made for it alone follow.
        int place = Assets.Count;
        Assets.Add(null!);
        AssetLink[] found = [.. asset.Links.Select(target => LinkOf(source, assetName, target))];
        Assets[place] = PackedAsset.Create(assetName, kind, asset.Data.Written, found, typeName);
    }

    private static IReadOnlyList<string> FilesOf(GameFolder folder, string pattern) =>
        [.. folder.Stamps.Keys.Where(path => FileSystemName.MatchesSimpleExpression(pattern, path))];

    private AssetLink LinkOf(Source source, string owner, EngineObject target)
    {
        if (!targets.TryGetValue(target, out var link))
        {
            // No file has it, so it was made on the way: a mesh of a recipe, a material written in place.
            source.Add($"{owner}~{(target.Name.Length > 0 ? target.Name : "part")}{Assets.Count}", target);
            link = targets[target];
        }

        if (link.Link.Bundle.Length > 0) links.Add(link);
        return link.Link.Bundle == name ? link.Link with { Bundle = "" } : link.Link;
    }
}
