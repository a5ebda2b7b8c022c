namespace Framework;

/// <summary>Looks after the files of archives.</summary>
internal static class ArchiveFile
{
    /// <summary>Each archive belongs to one thread, but not all to the same.</summary>
    private static readonly Lock gate = new();
    private static readonly HashSet<IDisposable> open = [];

    static ArchiveFile() => Application.Ended += CloseAll;

    /// <summary>Remembers an archive that may hold unsaved bytes, or forgets it.</summary>
    public static void Track(IDisposable archive, bool writing)
    {
        lock (gate)
        {
            if (writing) open.Add(archive);
            else open.Remove(archive);
        }
    }

    /// <summary>Nobody else saves an archive that is still open when the game ends.</summary>
    public static void CloseAll()
    {
        IDisposable[] left;
        lock (gate) left = [.. open];
        foreach (var archive in left) archive.Dispose();
    }

    /// <summary>Adds to the end of a file, all of it or nothing.</summary>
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
