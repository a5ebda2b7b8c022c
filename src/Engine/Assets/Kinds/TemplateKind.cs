/*
 * Loads a template as a tree of objects that is built in steps. Decode reads the tree and prepares
 * it for copying, Create builds just enough to have a root to hand out, and FillSome builds on
 * within the time budget, now with the links to other assets. Encode writes the template as a tree
 * with a single root.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace Engine.Assets.Kinds;

/// <summary>The asset type of templates (prefabs): game objects outside every scene, to be copied.</summary>
internal sealed class TemplateKind : AssetKind<GameObject, TreeReader>
{
    public override string Name => "template";

    internal override bool NamesItself => true;

    protected override TreeReader Decode(AssetData data)
    {
        var tree = new TreeReader(data);
        tree.PrepareCopies();
        return tree;
    }

    protected override GameObject Create(TreeReader tree, AssetLinks links)
    {
        // This must come first, as the next lines use the root at index 0.
        tree.BuildNext();
        LiveObjects.Add(tree.Roots[0]);
        return tree.Roots[0];
    }

    private protected override bool FillSome(GameObject template, TreeReader tree, AssetLinks links, LoadBudget budget) =>
        tree.Build(links.All, budget);

    /// <summary>Returns a placeholder: a cube in a striking colour.</summary>
    protected override GameObject CreateStandIn()
    {
        var block = new GameObject("Missing", new Transform());
        var renderer = block.AddComponent<MeshRenderer>();
        renderer.Mesh = MeshKind.Missing;
        renderer.SharedMaterial = BuiltInShaders.MissingMaterial;
        return block;
    }

    protected override void Encode(GameObject template, AssetWriter to) => TreeWriter.Write([StoredObject.Of(template)], to);
}
