namespace Engine.Platform;

/// <summary>Writes files atomically: readers find the old content or the new, never a part of it.</summary>
public static class SafeFile
{
    /// <summary>Writes a small file. A power failure can't damage it: the old content is replaced only when the new one is on disk.</summary>
    /// <param name="isPrivate">Whether only the owner may read the file. For credentials.</param>
    public static void Write(string path, ReadOnlyMemory<byte> content, bool isPrivate = false) => Write(path, isPrivate, stream =>
    {
        stream.Write(content.Span);
        stream.Flush(flushToDisk: true);
        return Task.CompletedTask;
    }).GetAwaiter().GetResult();

    /// <summary>Replaces a file by what <paramref name="write"/> writes to a stream. If that fails, the old file is kept.</summary>
    public static Task Write(string path, Func<FileStream, Task> write) => Write(path, isPrivate: false, write);

    private static async Task Write(string path, bool isPrivate, Func<FileStream, Task> write)
    {
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (isPrivate && !OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(path))!);
        string beside = $"{path}.{Guid.NewGuid():N}.new";
        try
        {
            await using (var stream = new FileStream(beside, options))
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
