using System.Diagnostics.CodeAnalysis;

namespace KX.Manager;

/// <summary>A folder of downloaded bundles. Files that are not recorded are ignored.</summary>
/// <param name="folder">The path of the folder.</param>
/// <param name="find">Returns the record of a bundle by its name, or null.</param>
/// <param name="save">Saves the records.</param>
internal sealed class BundleFolder(string folder, Func<string, ResFilesInfo?> find, Action save) : IBundleFolder
{
    public bool TryFind(string bundle, [NotNullWhen(true)] out string? path)
    {
        path = null;
        return find(bundle) is not null && SafePath.TryCombine(folder, bundle, out path);
    }

    public void CheckFile(string path)
    {
        if (find(Path.GetRelativePath(folder, path).Replace('\\', '/'))?.MarkIfDamaged(path) != true) return;
        Log.Warning($"{path} is damaged. The next start downloads it again.");
        save();
    }
}
