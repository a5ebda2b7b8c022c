/*
 * Checks which renderers BatchManager merges into a joint mesh and which it leaves alone. The test
 * builds a scene of quads, runs the manager's three steps in order (collect, filter, combine),
 * then looks at the renderers that are still enabled and at the bounds of the joined mesh.
 * Disposing destroys all scenes, so that no objects reach the next test.
 */
using Engine.Graphics;
using Engine.Rendering;
using KX.Manager;

namespace Client.Tests.Render;

public sealed class BatchTests : IDisposable
{
    private readonly Material stone = new(Shader.Find("Engine/Lit")), wood = new(Shader.Find("Engine/Lit"));

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void Static_batching_merges_meshes_only_if_material_shadow_setting_and_grid_cell_are_equal()
    {
        var scene = Scenes.Create("batch");
        Scenes.SetActive(scene);
        MeshRenderer[] near = [Add(stone, 130), Add(stone, 190)];
        // Each of these differs from the near pair in one respect: grid cell, material, tag, then
        // shadow setting.
        MeshRenderer[] apart = [Add(stone, 230), Add(wood, 150), Add(stone, 150), Add(stone, 160)];
        apart[2].GameObject.Tag = BatchManager.NO_BATCH_TAG;
        apart[3].ReceivesShadows = false;

        var batches = new GameObject("batches").AddComponent<BatchManager>();
        (batches.batchScene, batches.enableGridBatch) = (scene, true);
        batches.CollectBatchObjs();
        batches.FilterMeshRenders();
        batches.CombineGameObjects();

        Assert.All(near, static renderer => Assert.False(renderer.Enabled));
        Assert.All(apart, static renderer => Assert.True(renderer.Enabled));
        var joined = scene.Roots.Single(static root => root.Name == "BatchRoot0[]").GetComponentInChildren<MeshRenderer>()!;
        Assert.Equal((130f, 190f), (joined.Bounds.Min.X, joined.Bounds.Max.X));
    }

    private static MeshRenderer Add(Material material, float x)
    {
        var renderer = new GameObject("thing").AddComponent<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial, renderer.Transform.Position) = (BuiltInMeshes.Quad, material, new Vector3(x, 0, 20));
        // Without width, a quad's bounds start and end exactly at its x position, so the joined
        // mesh must reach from 130 to 190.
        renderer.Transform.LocalScale = new Vector3(0, 1, 1);
        return renderer;
    }
}
