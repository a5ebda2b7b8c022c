namespace Framework;

/// <summary>Writes what archives collected, so that a failure leaves the file as it was.</summary>
internal static class ArchiveFile
{
    private static readonly HashSet<IDisposable> open = [];

    static ArchiveFile() => AppDomain.CurrentDomain.ProcessExit += (_, _) => CloseAll();

    /// <summary>Remembers an archive that may hold unsaved bytes, or forgets it.</summary>
    public static void Track(IDisposable archive, bool writing)
    {
        if (writing) open.Add(archive);
        else open.Remove(archive);
    }

    /// <summary>Nobody else saves an archive that is still open when the program ends.</summary>
    public static void CloseAll()
    {
        foreach (var archive in open.ToArray()) archive.Dispose();
    }

    public static void Replace(string path, ReadOnlySpan<byte> content)
    {
        string temporary = path + ".tmp";
        try
        {
            using (var file = new FileStream(temporary, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0))
            {
                file.Write(content);
                file.Flush(flushToDisk: true);
            }

            File.Move(temporary, path, overwrite: true);
        }
        catch
        {
            File.Delete(temporary);
            throw;
        }
    }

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
