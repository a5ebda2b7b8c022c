using Startup;

namespace KX.Manager;

/// <summary>The digest and size of one file, as listed by the server or recorded after its installation.</summary>
[Exposed]
public class ResFilesInfo
{
    /// <summary>The MD5 or SHA-256 digest in hexadecimal digits, compared as text. Empty for a file that a patch deletes.</summary>
    [Exposed] public string md5 = "";

    /// <summary>The size of the file in bytes.</summary>
    [Exposed] public int size;

    [Exposed]
    public ResFilesInfo()
    {
    }

    [Exposed]
    public ResFilesInfo(string md5, int size) => (this.md5, this.size) = (md5, size);

    /// <summary>Whether a folder has the complete file, judged by its <see cref="size"/>. If that is 0, any size is accepted.</summary>
    internal bool IsIn(string folder, string name) =>
        SafePath.TryCombine(folder, name, out string? path) && new FileInfo(path) is { Exists: true } file && (size == 0 || file.Length == size);

    /// <summary>
    /// Marks the installed file as damaged if its content doesn't match the digest or the disk can't read it, so that the next start downloads it
    /// again. Returns whether it is damaged.
    /// </summary>
    internal bool MarkIfDamaged(string path)
    {
        try
        {
            if (md5.Length == 0 || Digest.Matches(path, md5)) return false;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            // Other errors, such as too many open files, say nothing about the content.
            if (!FileProblem.IsDamage(exception)) return false;
        }

        // No file has this size, so the check at the next start finds it incomplete.
        size = -1;
        return true;
    }

    internal static Dictionary<string, ResFilesInfo> Of(SignedList list) =>
        list.Files.ToDictionary(static file => file.Key, static file => new ResFilesInfo(file.Value.Digest, (int)file.Value.Size));
}
