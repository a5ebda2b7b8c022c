using System.Diagnostics.CodeAnalysis;

namespace KX.Manager;

/// <summary>A place where bundles lie that did not come with the package.</summary>
public interface IBundleFolder
{
    bool TryFind(string bundle, [NotNullWhen(true)] out string? path);
}
