namespace Engine.Assets;

/// <summary>The asset type of scenes. Each load creates new objects.</summary>
internal sealed class SceneKind : AssetKind<SceneContent, TreeReader>
{
    public override string Name => "scene";

    protected override TreeReader Decode(AssetData data) => new(data);

    protected override SceneContent Create(TreeReader tree, AssetLinks links) => new(tree);

    private protected override bool FillSome(SceneContent content, TreeReader tree, AssetLinks links, LoadBudget budget) =>
        tree.Build(links.All, budget);
}

/// <summary>The objects of a loaded scene before their activation.</summary>
internal sealed class SceneContent(TreeReader tree) : EngineObject
{
    public IReadOnlyList<GameObject> Roots => tree.Roots;
}
