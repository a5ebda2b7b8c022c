namespace Framework;

/// <summary>Appends the content of archives to their files, and saves archives that are still open when the game ends.</summary>
internal static class ArchiveFile
{
    /// <summary>Guards <see cref="open"/>, since several threads use archives.</summary>
    private static readonly Lock gate = new();
    private static readonly HashSet<IDisposable> open = [];

    static ArchiveFile() => Application.Ended += CloseAll;

    /// <summary>Registers an archive that writes to a file, so that it is saved when the game ends.</summary>
    /// <param name="writing">False to unregister the archive.</param>
    public static void Track(IDisposable archive, bool writing)
    {
        lock (gate)
        {
            if (writing) open.Add(archive);
            else open.Remove(archive);
        }
    }

    /// <summary>Closes all open archives at the end of the game, which saves their data.</summary>
    public static void CloseAll()
    {
        IDisposable[] left;
        lock (gate) left = [.. open];
        foreach (var archive in left) archive.Dispose();
    }

    /// <summary>Appends to a file, all or nothing: if that fails, cuts the file to its old length and throws.</summary>
    public static void Append(string path, ReadOnlySpan<byte> content)
    {
        using var file = new FileStream(path, FileMode.OpenOrCreate, FileAccess.Write, FileShare.None, bufferSize: 0);
        long oldLength = file.Seek(0, SeekOrigin.End);
        try
        {
            file.Write(content);
        }
        catch
        {
            file.SetLength(oldLength);
            throw;
        }
    }
}
