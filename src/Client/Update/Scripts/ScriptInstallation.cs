using System.IO.Compression;
using System.Security.Cryptography;
using KX.Const;
using Startup;

namespace KX.Manager;

/// <summary>
/// The folder with the installed scripts. It is replaced atomically: an interrupted update leaves either the old scripts or the new ones. Only
/// updates by the download kit are not atomic.
/// </summary>
internal sealed class ScriptInstallation
{
    /// <summary>The name of the marker file. It contains the digest of the package's script archive.</summary>
    private const string Marker = ".unpacked";

    private readonly string path = LuaConst.luaScriptDir;
    private readonly AtomicFolder folder = new(LuaConst.luaScriptDir);

    /// <summary>The kind of scripts for this machine, as used in file names and addresses: "lua" for 32 bits, "lua64" for 64.</summary>
    public static string Kind { get; } = nint.Size == 4 ? "lua" : "lua64";

    public string ListFile => path + ListName;

    private static string ListName => $"{Kind}_files.json";

    /// <summary>
    /// Whether the installed scripts come from this package or a later update, and are unmodified. First completes an interrupted update.
    /// </summary>
    /// <param name="package">The package's archive of scripts.</param>
    public bool AreUnmodified(byte[] package)
    {
        folder.Finish();
        if (!File.Exists(path + Marker) || File.ReadAllText(path + Marker) != DigestOf(package)) return false;
        try
        {
            return File.Exists(ListFile + PublishedList.SignatureEnding) ? AreAsPublished() : AreAsPackaged(package);
        }
        catch (IOException exception)
        {
            Log.Warning($"The installed scripts can't be verified: {exception.Message}");
            return false;
        }
    }

    /// <summary>
    /// Creates a temporary folder, and returns its path. The caller unpacks the package's scripts into it, and <see cref="EndUnpacking"/> installs
    /// them.
    /// </summary>
    /// <param name="package">The package's archive of scripts.</param>
    public string BeginUnpacking(byte[] package)
    {
        folder.Begin();
        File.WriteAllText(Path.Combine(folder.Draft, Marker), DigestOf(package));
        return folder.Draft;
    }

    public void EndUnpacking() => folder.Commit();

    /// <summary>Replaces the installed scripts by those of a list.</summary>
    /// <param name="sources">For each script of the list, its path in the folder and the file to copy.</param>
    public void Replace(SignedList list, IEnumerable<(string Name, string File)> sources)
    {
        folder.Begin(sources);
        list.Save(Path.Combine(folder.Draft, ListName));
        File.Copy(path + Marker, Path.Combine(folder.Draft, Marker));
        folder.Commit();
    }

    /// <summary>Deletes all installed scripts but the given ones. For the download kit, which doesn't replace the whole folder.</summary>
    /// <param name="names">The paths of the scripts to keep, relative to their folder.</param>
    public static void KeepOnly(HashSet<string> names)
    {
        names.UnionWith([Marker, ListName]);
        foreach (string file in Directory.EnumerateFiles(LuaConst.luaScriptDir, "*", SearchOption.AllDirectories))
            if (!names.Contains(Path.GetRelativePath(LuaConst.luaScriptDir, file))) File.Delete(file);
    }

    private static string DigestOf(byte[] package) => Convert.ToHexString(SHA256.HashData(package));

    private bool AreAsPublished()
    {
        var list = SignedList.Read(ListFile);
        return HaveOnly([.. list.Files.Keys, ListName, ListName + PublishedList.SignatureEnding])
            && list.Files.All(file => Digest.Matches(SafePath.Combine(path, file.Key), file.Value.Digest));
    }

    private bool AreAsPackaged(byte[] package)
    {
        using var zip = new ZipArchive(new MemoryStream(package));
        var scripts = zip.Entries.Where(static entry => entry.Name.Length > 0).ToArray();
        return HaveOnly(scripts.Select(static entry => entry.FullName)) && Array.TrueForAll(scripts, IsAsPackaged);
    }

    private bool IsAsPackaged(ZipArchiveEntry entry)
    {
        byte[] content = new byte[entry.Length];
        using var packed = entry.Open();
        packed.ReadExactly(content);
        return File.ReadAllBytes(SafePath.Combine(path, entry.FullName)).AsSpan().SequenceEqual(content);
    }

    /// <summary>
    /// Whether the script folder has exactly the given files and the marker file. An added file could override a script with the same name.
    /// </summary>
    private bool HaveOnly(IEnumerable<string> names) =>
        Directory.EnumerateFiles(path, "*", SearchOption.AllDirectories).Select(file => Path.GetRelativePath(path, file)).ToHashSet().SetEquals(names.Append(Marker));
}
