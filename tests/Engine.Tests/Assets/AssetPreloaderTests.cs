/*
 * Checks that meshes used during one start of the game are read ahead at the next. Begin takes up
 * the list file left by an earlier start, and End closes the start and leaves the list for the
 * following one. In between, the tests open bundles, look for an early load on an entry and
 * compare vertices. The order of End and CloseAll matters, since a mesh already unloaded at End
 * isn't listed.
 */
using Engine.Assets;
using Engine.Graphics;

namespace Engine.Tests.Assets;

public sealed class AssetPreloaderTests : IDisposable
{
    private readonly TestBundles bundles = new();

    private string List => bundles.PathOf("list");

    /// <summary>
    /// Tests may stop with a start still open. It is ended first, because the list's path comes
    /// from the bundles object.
    /// </summary>
    public void Dispose()
    {
        AssetPreloader.End();
        bundles.Dispose();
    }

    [Fact]
    public void Assets_used_during_a_start_of_the_game_are_preloaded_at_the_next_start()
    {
        string path = Write(new Vector3(1, 0, 0));
        AssetPreloader.Begin(List);
        Assert.False(IsEarly(Open(path), "needed"));
        Open(path).Load<Mesh>("needed");
        // End comes before CloseAll here so that the mesh still exists when the list is made.
        AssetPreloader.End();
        CloseAll();

        AssetPreloader.Begin(List);
        var bundle = Open(path);
        Assert.True(IsEarly(bundle, "needed"));
        Assert.False(IsEarly(bundle, "other"));
        Assert.Equal(new Vector3(1, 0, 0), bundle.Load<Mesh>("needed")!.Vertices[0]);
        CloseAll();
        AssetPreloader.End();

        // The mesh was unloaded before the second start ended, so the list is empty.
        AssetPreloader.Begin(List);
        Assert.False(IsEarly(Open(path), "needed"));
    }

    [Fact]
    public void Preloaded_assets_are_freed_if_unused_during_the_start_or_if_their_file_has_changed()
    {
        string path = Write(new Vector3(1, 0, 0));
        // A list holds a bundle's path followed by lines of type, tab and name. The rest is
        // deliberate rubbish: an asset under an unknown bundle, a mesh that doesn't exist and
        // unreadable lines, which must not keep the good entry from being handled.
        File.WriteAllLines(List, ["no bundle at all", "mesh\tneeded", path, "mesh\tneeded", "mesh\tgone", "???", "", "\0\0"]);
        AssetPreloader.Begin(List);
        var bundle = Open(path);
        AssetPreloader.End();
        Assert.False(IsEarly(bundle, "needed"));
        CloseAll();

        File.WriteAllLines(List, [path, "mesh\tneeded"]);
        AssetPreloader.Begin(List);
        // The file is replaced after reading ahead has begun, so the early data with corner 1 is
        // outdated and the mesh must come from the new file with corner 2.
        File.Move(Write(new Vector3(2, 0, 0), "newer.bundle"), path, overwrite: true);
        Assert.Equal(new Vector3(2, 0, 0), Open(path).Load<Mesh>("needed")!.Vertices[0]);
    }

    [Fact]
    public void Loading_a_damaged_mesh_returns_a_placeholder_even_if_background_decoding_has_already_failed()
    {
        var damaged = TestBundles.Mesh(new Mesh { Name = "mesh" }) with { Packed = new byte[] { 255 }, Length = 1 };
        string path = bundles.Write("damaged", damaged);
        File.WriteAllLines(List, [path, "mesh\tmesh"]);
        AssetPreloader.Begin(List);
        var entry = Open(path).Find("mesh", typeof(Mesh))!;
        // IsDecoded also becomes true when decoding has failed, so this waits until the failure
        // has happened before the mesh is asked for.
        Assert.True(SpinWait.SpinUntil(() => entry.EarlyLoad!.IsDecoded, 30_000));
        Assert.NotNull(entry.Bundle.Load<Mesh>("mesh"));
        CloseAll();

        entry = Open(path).Find("mesh", typeof(Mesh))!;
        var loading = entry.Bundle.LoadAsync("mesh", typeof(Mesh));
        Assert.True(SpinWait.SpinUntil(() => entry.Load!.IsDecoded, 30_000));
        // The direct load meets an asynchronous one that has already failed. Both must end with
        // the same placeholder.
        Assert.NotNull(entry.Bundle.Load<Mesh>("mesh"));
        loading.Finish();
        Assert.Same(entry.Asset, loading.Result);
    }

    private static Bundle Open(string path) => AssetStore.OpenBundle(path)!;

    private static bool IsEarly(Bundle bundle, string mesh) => bundle.Find(mesh, typeof(Mesh))!.EarlyLoad is not null;

    private static void CloseAll()
    {
        // Works on a copy because unloading changes the open bundles. A bundle opened twice needs
        // two unloads, so each is unloaded until it converts to false.
        foreach (var bundle in AssetStore.OpenBundles.ToArray())
            while (bundle) bundle.Unload(withAssets: true);
    }

    private string Write(Vector3 corner, string name = "meshes.bundle")
    {
        var mesh = new Mesh { Vertices = [corner, Vector3.UnitY, Vector3.UnitZ] };
        mesh.SetTriangles([0, 1, 2]);
        return bundles.Write(name, Named("needed"), Named("other"));

        // Both assets share one mesh object, so the name has to be set right before each packing.
        PackedAsset Named(string name)
        {
            mesh.Name = name;
            return TestBundles.Mesh(mesh);
        }
    }
}
