namespace Engine.Platform;

/// <summary>Converts addresses of local files to paths.</summary>
internal static class LocalFile
{
    private const string Scheme = "file://";

    /// <summary>Returns the path for a "file://" or "packaged://" address; null for any other. Throws if a packaged file doesn't exist.</summary>
    public static string? Find(string address)
    {
        if (PackagedFiles.IsPackaged(address))
            return PackagedFiles.TryFind(address, out string? packaged) ? packaged : throw new FileNotFoundException($"{address} does not come with the game.");
        if (!address.StartsWith(Scheme, StringComparison.OrdinalIgnoreCase)) return null;

        // Callers append unescaped paths to the scheme. So if the file exists under the literal path, that is meant.
        string path = "/" + address[Scheme.Length..].TrimStart('/');
        return File.Exists(path) ? path : Uri.UnescapeDataString(path.Split('?')[0]);
    }
}
