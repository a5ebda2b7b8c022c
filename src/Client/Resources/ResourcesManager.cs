using Framework;
using KX.Core;

namespace KX.Manager;

/// <summary>Loads what the game shows: assets, bundles and levels.</summary>
[Exposed]
public class ResourcesManager : View
{
    /// <summary>Knows the names and places of bundles.</summary>
    [Exposed] public IResourcesManagerHandler handler { get; set; } = null!;

    /// <summary>Loads an asset by its path.</summary>
    [Exposed] public BaseRequest LoadAsset(string name) => ResourceManager.LoadAsset(name, typeof(EngineObject));
}
