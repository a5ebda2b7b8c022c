using System.Diagnostics.CodeAnalysis;

namespace KX.Manager;

/// <summary>A folder of downloaded bundles. Files that are not recorded are ignored.</summary>
/// <param name="folder">The path of the folder.</param>
/// <param name="has">Returns whether a bundle is recorded, by its name.</param>
internal sealed class BundleFolder(string folder, Func<string, bool> has) : IBundleFolder
{
    public bool TryFind(string bundle, [NotNullWhen(true)] out string? path)
    {
        path = null;
        return has(bundle) && SafePath.TryCombine(folder, bundle, out path);
    }
}
