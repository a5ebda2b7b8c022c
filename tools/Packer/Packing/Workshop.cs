namespace Packer.Packing;

/// <summary>What the packing of every bundle shares.</summary>
internal sealed class Workshop(GameFolder folder, BundleRules rules, Lazy<CodeTypes> types, string recipes, Mistakes mistakes)
{
    public GameFolder Folder => folder;

    public BundleRules Rules => rules;

    public CodeTypes Types => types.Value;

    public Mistakes Mistakes => mistakes;

    public LayerNames Layers { get; } = LayerNames.Read(folder, mistakes);

    public RecipeBook Recipes { get; } = new(recipes);

    /// <summary>The files of all shaders, by the names under which materials know them.</summary>
    public IReadOnlyDictionary<string, string> Shaders { get; } = folder.Stamps.Keys
        .Where(static path => path.EndsWith(".shader", StringComparison.OrdinalIgnoreCase))
        .GroupBy(path => rules.PlaceOf(path).AssetName, StringComparer.OrdinalIgnoreCase)
        .ToDictionary(static group => group.Key, static group => group.First(), StringComparer.OrdinalIgnoreCase);
}
