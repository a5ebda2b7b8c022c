namespace Engine.Platform;

/// <summary>Writes files so that whoever reads them finds the old content or the new, never half of it.</summary>
public static class SafeFile
{
    /// <summary>Writes a small file; it is on the disk when the call returns, also if the machine then fails.</summary>
    public static void Write(string path, ReadOnlyMemory<byte> content) => Write(path, stream =>
    {
        stream.Write(content.Span);
        stream.Flush(flushToDisk: true);
        return Task.CompletedTask;
    }).GetAwaiter().GetResult();

    /// <summary>Lets the caller write the content bit by bit. The file stays as it was when that fails.</summary>
    public static async Task Write(string path, Func<FileStream, Task> write)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        string beside = $"{path}.{Guid.NewGuid():N}.new";
        try
        {
            await using (var stream = new FileStream(beside, FileMode.CreateNew, FileAccess.Write))
                await write(stream);

            File.Move(beside, path, overwrite: true);
        }
        catch
        {
            File.Delete(beside);
            throw;
        }
    }
}
