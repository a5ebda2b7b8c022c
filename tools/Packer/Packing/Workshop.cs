namespace Packer.Packing;

/// <summary>What the packing of every bundle shares.</summary>
internal sealed class Workshop(GameFolder folder, BundleRules rules, Lazy<CodeTypes> types, Mistakes mistakes)
{
    public GameFolder Folder => folder;

    public BundleRules Rules => rules;

    public CodeTypes Types => types.Value;

    public Mistakes Mistakes => mistakes;

    public LayerNames Layers { get; } = LayerNames.Read(folder, mistakes);

    public RecipeBook Recipes { get; } = new();
}
