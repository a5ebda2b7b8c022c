using System.IO.Enumeration;
using Engine.Animation;

namespace Packer.Packing;

/// <summary>A reference to an asset, with the file and field that contain it. Checked when all bundles are packed: the asset has to exist.</summary>
internal sealed record LinkDraft(AssetLink Link, string File, string Place);

/// <summary>A sound event that an animation event plays, with the file and the clip. Checked when all bundles are packed, like <see cref="LinkDraft"/>.</summary>
internal sealed record SoundUse(string Event, string File, string Clip);

/// <summary>A bundle while it is packed. Records everything that it depends on, so that the next run knows whether it is up to date.</summary>
internal sealed class BundleDraft(PackingContext context, string name)
{
    private readonly Dictionary<EngineObject, LinkDraft> targets = new(ReferenceEqualityComparer.Instance);
    private readonly Dictionary<string, EngineObject?> made = [];
    private readonly HashSet<string> inputs = [];
    private readonly HashSet<NamedDigest> searches = [];
    private readonly HashSet<Type> types = [];
    private readonly HashSet<string> recipes = [];
    private readonly List<LinkDraft> links = [];
    private readonly List<SoundUse> sounds = [];

    public List<PackedAsset> Assets { get; } = [];

    /// <summary>Plain files that are written together with the bundle, by their path in the output folder.</summary>
    public Dictionary<string, byte[]> PlainFiles { get; } = [];

    /// <summary>The paths of the sound events in the bundle's sound banks.</summary>
    public List<string> SoundEvents { get; } = [];

    /// <summary>The number of errors reported so far.</summary>
    public int ErrorCount { get; private set; }

    public bool IsSound => ErrorCount == 0;

    public byte[] Read(string path)
    {
        inputs.Add(path);
        return context.Folder.Read(path);
    }

    public IReadOnlyList<string> List(string pattern)
    {
        searches.Add(DigestMatches(context.Folder, pattern));
        return FilesOf(context.Folder, pattern);
    }

    /// <summary>Returns a digest of the paths of all matching files, which shows whether some were added or removed.</summary>
    public static NamedDigest DigestMatches(GameFolder folder, string pattern) => NamedDigest.Of(pattern, string.Join('\n', FilesOf(folder, pattern)));

    /// <summary>Adds the assets of a source file to the bundle.</summary>
    public void Pack(string file)
    {
        var source = new Source(context, this, file);
        if (SourceKinds.Find(file) is not { } kind)
        {
            source.Report($"{Path.GetExtension(file)} files are not supported. A rule in {BundleRules.FileName} can say \"copy\" or \"ignore\".");
            return;
        }

        try
        {
            kind.Pack(source);
        }
        catch (Exception exception)
        {
            source.Report(ContentErrors.IsAboutContent(exception) ? exception.Message : $"it can't be packed: {exception}");
        }
    }

    public BundleRecord CreateRecord(string[] files, ListedFile packed) => new(
        packed, files, [.. inputs.Order(StringComparer.Ordinal)], [.. searches], [.. types.Select(TypeDigest.Of)], [.. recipes.Select(context.Recipes.DigestOf)],
        [.. Assets.Select(asset => new AssetLink(name, asset.Name, asset.Kind))], [.. links], [.. PlainFiles.Keys], [.. SoundEvents], [.. sounds]);

    /// <summary>Records the sound events that a clip plays.</summary>
    public void RecordSounds(AnimationClip clip, string file) =>
        sounds.AddRange(clip.Events.Where(static one => one.Text?.StartsWith("event:/", StringComparison.OrdinalIgnoreCase) == true).Select(one => new SoundUse(one.Text, file, clip.Name)));

    public void RecordType(Type type) => types.Add(type);

    public void RecordRecipe(Type recipe) => recipes.Add(recipe.FullName!);

    public void Report(string file, string place, string message)
    {
        ErrorCount++;
        context.Errors.Add(file, place, message);
    }

    /// <summary>Returns the bundle's asset for a key, which the first call generates; null if that failed.</summary>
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

        // The asset itself comes first, then the generated ones that it refers to.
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
            // The target is in no file: it was generated on the way, such as the mesh of a recipe or an inline material.
            // Its name ends with the name that it was given, which it gets back when it is loaded.
            source.Add($"{owner}~{Assets.Count}/{(target.Name.Length > 0 ? target.Name : "part")}", target);
            link = targets[target];
        }

        if (link.Link.Bundle.Length > 0) links.Add(link);
        return link.Link.Bundle == name ? link.Link with { Bundle = "" } : link.Link;
    }
}
