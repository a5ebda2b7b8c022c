namespace KX.Manager;

/// <summary>Knows how bundles are named and where they lie.</summary>
[Exposed]
public interface IResourcesManagerHandler
{
}
