namespace KX.Utility;

/// <summary>Creates folders.</summary>
public static class DirectoryEx
{
    /// <summary>Creates a folder, including its parents, unless it exists.</summary>
    public static void CreateDirectory(string dir) => Directory.CreateDirectory(dir);
}
