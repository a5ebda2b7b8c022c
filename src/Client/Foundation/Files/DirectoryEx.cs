namespace KX.Utility;

/// <summary>Makes folders.</summary>
public static class DirectoryEx
{
    /// <summary>Makes a folder, with those above it, unless it is there.</summary>
    public static void CreateDirectory(string dir) => Directory.CreateDirectory(dir);
}
