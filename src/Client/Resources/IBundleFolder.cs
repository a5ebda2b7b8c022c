using System.Diagnostics.CodeAnalysis;

namespace KX.Manager;

/// <summary>A folder of downloaded bundles.</summary>
public interface IBundleFolder
{
    bool TryFind(string bundle, [NotNullWhen(true)] out string? path);
}
