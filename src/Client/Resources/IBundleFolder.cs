using System.Diagnostics.CodeAnalysis;

namespace KX.Manager;

/// <summary>A folder of downloaded bundles.</summary>
public interface IBundleFolder
{
    bool TryFind(string bundle, [NotNullWhen(true)] out string? path);

    /// <summary>Checks a file that couldn't be read. If it is a damaged one of this folder, the next start downloads it again.</summary>
    void CheckFile(string path);
}
