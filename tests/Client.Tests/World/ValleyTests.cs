/*
 * Opens the packaged bundles, loads the valley and looks for a complete path from the first spawn
 * point to each of the others. That point links all the rest, so no other pairs are tried. Dispose
 * destroys the scenes before it unloads the bundles they came from.
 */
using Engine.Assets;
using Engine.Navigation;

namespace Client.Tests.World;

/// <summary>Loads the main scene of the sample game's valley as it is packaged for players. Its navigation mesh includes the districts.</summary>
[Collection(typeof(PackedGames))]
public sealed class ValleyTests(PackedGame packed) : IDisposable
{
    public void Dispose()
    {
        Scenes.DestroyAll();
        foreach (var bundle in AssetStore.OpenBundles.ToArray()) bundle.Unload(withAssets: true);
    }

    [Fact]
    public void All_spawn_points_of_the_valley_are_connected_by_paths()
    {
        packed.Use();
        // Comes before Load, which is given only the name of the scene.
        foreach (string file in Directory.GetFiles(Path.Combine(Folders.Packaged, "bundles"), "*.bundle", SearchOption.AllDirectories)) AssetStore.OpenBundle(file);
        SceneLoader.Load("valley");
        var places = GameObject.Find("Spawn points")!.Transform;
        var path = new NavigationPath();
        for (int i = 1; i < places.ChildCount; i++)
        {
            var (from, to) = (places.GetChild(0).Position, places.GetChild(i).Position);
            Assert.True(NavigationWorld.FindPath(from, to, path) && path.Status == PathStatus.Complete, $"There is no way to {places.GetChild(i).Name}.");
            // A path may end beside its goal, so its last corner must also be close to it.
            Assert.True(Vector3.Distance(to, path.Corners[^1]) < 0.5f, $"{places.GetChild(i).Name} is not on walkable ground.");
        }
    }
}
