namespace Engine.Assets;

/// <summary>The content of scenes. Each load builds its own.</summary>
internal sealed class SceneKind : AssetKind<SceneContent, TreeReader>
{
    public override string Name => "scene";

    protected override TreeReader Decode(AssetData data) => new(data);

    protected override SceneContent Create(TreeReader tree, AssetLinks links) => new(tree);

    private protected override bool FillSome(SceneContent content, TreeReader tree, AssetLinks links, LoadBudget budget) =>
        tree.Build(links.All, budget);
}

/// <summary>The objects of a scene that is still asleep.</summary>
internal sealed class SceneContent(TreeReader tree) : EngineObject
{
    public IReadOnlyList<GameObject> Roots => tree.Roots;
}
