using System.Diagnostics.CodeAnalysis;

namespace KX.Manager;

/// <summary>A folder of downloaded bundles, of which those count that something vouches for.</summary>
/// <param name="folder">Where they lie.</param>
/// <param name="has">Whether a bundle is there, by its name.</param>
internal sealed class BundleFolder(string folder, Func<string, bool> has) : IBundleFolder
{
    public bool TryFind(string bundle, [NotNullWhen(true)] out string? path)
    {
        path = null;
        return has(bundle) && SafePath.TryCombine(folder, bundle, out path);
    }
}
