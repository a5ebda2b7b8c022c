using System.Diagnostics.CodeAnalysis;

namespace KX.Manager;

/// <summary>A folder of downloaded bundles.</summary>
public interface IBundleFolder
{
    bool TryFind(string bundle, [NotNullWhen(true)] out string? path);

    /// <summary>Checks an unreadable file for damage, if it belongs to this folder. The next start downloads a damaged one again.</summary>
    void CheckFile(string path);
}
