namespace Engine.Platform;

/// <summary>Finds the files behind addresses that lead to this machine.</summary>
internal static class LocalFile
{
    private const string Scheme = "file://";

    /// <summary>The path of a file or packaged address; null for one that leads elsewhere.</summary>
    public static string? Find(string address)
    {
        if (PackagedFiles.IsPackaged(address))
            return PackagedFiles.TryFind(address, out string? packaged) ? packaged : throw new FileNotFoundException($"{address} does not come with the game.");
        if (!address.StartsWith(Scheme, StringComparison.OrdinalIgnoreCase)) return null;

        // Callers put plain paths behind the scheme, so one that exists as it stands is meant that way.
        string path = "/" + address[Scheme.Length..].TrimStart('/');
        return File.Exists(path) ? path : Uri.UnescapeDataString(path.Split('?')[0]);
    }
}
