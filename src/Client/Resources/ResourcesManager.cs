using Engine.Assets;
using Engine.Graphics;
using Framework;
using KX.Core;

namespace KX.Manager;

/// <summary>Loads what the game shows: assets, bundles and levels.</summary>
[Exposed]
public class ResourcesManager : View
{
    /// <summary>Knows the names and places of bundles.</summary>
    [Exposed] public IResourcesManagerHandler handler { get; set; } = null!;

    /// <summary>Takes up the list of bundles, which is right once everything is up to date.</summary>
    public void InitResourcesManager() => ResourceManager.ReadManifest();

    /// <summary>Loads an asset by its path.</summary>
    [Exposed] public BaseRequest LoadAsset(string name) => ResourceManager.LoadAsset(name, typeof(EngineObject));

    /// <summary>Goes to another level, or adds it to those that are there.</summary>
    [Exposed]
    public void LoadLevel(string levelName, bool additive = false)
    {
        ResourceManager.OpenBundle($"level/{levelName}/{levelName}.scene.bundle");
        SceneLoader.LoadAsync(levelName, additive);
    }

    /// <summary>All lists of shaders in a bundle.</summary>
    public ShaderVariants[] LoadSVC(string shaderBundleName)
    {
        var lists = new List<ShaderVariants>();
        ResourceManager.OpenBundle(shaderBundleName)?.LoadAll(lists);
        return [.. lists];
    }
}
