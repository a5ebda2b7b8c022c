using System.Diagnostics.CodeAnalysis;

namespace Engine.Platform;

/// <summary>The files that come with the game. Their addresses are "packaged://" and the path within their folder.</summary>
/// <remarks>The letter case doesn't matter, and a query string is ignored.</remarks>
public static class PackagedFiles
{
    private const string Scheme = "packaged://";

    /// <summary>The address of the folder with the packaged files. A path can be appended, with or without a leading slash.</summary>
    public static string Address => Scheme;

    public static bool IsPackaged(string address) => address.StartsWith(Scheme, StringComparison.OrdinalIgnoreCase);

    /// <summary>Finds the packaged file for an address, or for a path within <see cref="Folders.Packaged"/>. False if it doesn't exist.</summary>
    public static bool TryFind(string address, [NotNullWhen(true)] out string? file)
    {
        int query = address.IndexOf('?');
        string path = query < 0 ? address : address[..query];
        bool isAddress = IsPackaged(path);
        if (isAddress) path = path[Scheme.Length..];
        // Callers append unescaped paths to the address. So if the file exists under the literal path, that is meant.
        file = Find(path) ?? (isAddress && path.Contains('%') ? Find(Uri.UnescapeDataString(path)) : null);
        return file is not null;
    }

    /// <summary>Returns the paths of all packaged files, relative to <see cref="Folders.Packaged"/> and with forward slashes.</summary>
    public static IEnumerable<string> List()
    {
        if (!Directory.Exists(Folders.Packaged)) return [];
        return Directory.EnumerateFiles(Folders.Packaged, "*", SearchOption.AllDirectories)
            .Select(static file => Path.GetRelativePath(Folders.Packaged, file).Replace('\\', '/'));
    }

    /// <summary>Returns the file for a path within the folder, or null if it doesn't exist or the path leads out of the folder.</summary>
    private static string? Find(string path)
    {
        if (!SafePath.TryCombine(Folders.Packaged, path.TrimStart('/', '\\'), out string? exact)) return null;
        return File.Exists(exact) ? exact : FindInAnyCase(Path.GetRelativePath(Folders.Packaged, exact));
    }

    private static string? FindInAnyCase(string path)
    {
        string at = Folders.Packaged;
        if (!Directory.Exists(at)) return null;
        string[] names = path.Split('/', '\\');
        for (int i = 0; i < names.Length; i++)
        {
            var candidates = i == names.Length - 1 ? Directory.EnumerateFiles(at) : Directory.EnumerateDirectories(at);
            string? next = candidates.FirstOrDefault(candidate => Path.GetFileName(candidate).Equals(names[i], StringComparison.OrdinalIgnoreCase));
            if (next is null) return null;
            at = next;
        }

        return at;
    }
}
