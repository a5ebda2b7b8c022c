namespace KX.Manager;

/// <summary>The names and places of this game's bundles.</summary>
[Exposed]
public class ResourcesManagerHandler : IResourcesManagerHandler
{
}
