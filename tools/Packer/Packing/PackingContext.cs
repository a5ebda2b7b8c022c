namespace Packer.Packing;

/// <summary>The services and settings that all bundles share while they are packed.</summary>
internal sealed class PackingContext(GameFolder folder, BundleRules rules, Lazy<CodeTypes> types, string recipes, ContentErrors errors)
{
    public GameFolder Folder => folder;

    public BundleRules Rules => rules;

    public CodeTypes Types => types.Value;

    public ContentErrors Errors => errors;

    public LayerNames Layers { get; } = LayerNames.Read(folder, errors);

    public RecipeBook Recipes { get; } = new(recipes);

    /// <summary>The files of all shaders, by shader name.</summary>
    public IReadOnlyDictionary<string, string> Shaders { get; } = folder.Stamps.Keys
        .Where(static path => path.EndsWith(".shader", StringComparison.OrdinalIgnoreCase))
        .GroupBy(path => rules.PlaceOf(path).AssetName, StringComparer.OrdinalIgnoreCase)
        .ToDictionary(static group => group.Key, static group => group.First(), StringComparer.OrdinalIgnoreCase);
}
