using System.IO.Compression;
using System.Security.Cryptography;
using KX.Const;
using Startup;

namespace KX.Manager;

/// <summary>The folder that the scripts run from. It only ever changes as a whole, so a start that was cut off finds the old scripts or the new ones.</summary>
internal sealed class ScriptInstallation
{
    /// <summary>Remembers in the folder which archive it came from.</summary>
    private const string Mark = ".unpacked";

    private readonly string path = LuaConst.luaScriptDir;
    private readonly AtomicFolder folder = new(LuaConst.luaScriptDir);

    /// <summary>Names the kind of scripts that this machine runs, in files and addresses.</summary>
    public static string Kind { get; } = nint.Size == 4 ? "lua" : "lua64";

    public string ListFile => path + ListName;

    private static string ListName => $"{Kind}_files.json";

    /// <summary>Whether they belong to this package, and are still as they came with it or from the publisher.</summary>
    public bool AreSound(byte[] package)
    {
        folder.Finish();
        if (!File.Exists(path + Mark) || File.ReadAllText(path + Mark) != DigestOf(package)) return false;
        try
        {
            return File.Exists(ListFile + PublishedList.SignatureEnding) ? AreAsPublished() : AreAsPackaged(package);
        }
        catch (IOException exception)
        {
            Log.Warning($"The scripts can't be trusted: {exception.Message}");
            return false;
        }
    }

    /// <summary>Gives the empty folder that an archive is to be unpacked to.</summary>
    public string BeginUnpacking(byte[] package)
    {
        folder.Begin();
        File.WriteAllText(Path.Combine(folder.Draft, Mark), DigestOf(package));
        return folder.Draft;
    }

    public void EndUnpacking() => folder.Commit();

    /// <summary>Puts the scripts of a list together from where they lie, and lets them take the place of those that are installed.</summary>
    public void Replace(SignedList list, IEnumerable<(string Name, string File)> sources)
    {
        folder.Begin(sources);
        list.Save(Path.Combine(folder.Draft, ListName));
        File.Copy(path + Mark, Path.Combine(folder.Draft, Mark));
        folder.Commit();
    }

    /// <summary>Takes away what an update has not brought, except for what belongs to the package.</summary>
    public static void KeepOnly(HashSet<string> names)
    {
        names.UnionWith([Mark, ListName]);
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

    /// <summary>A script that somebody put beside them could be found before another of its name.</summary>
    private bool HaveOnly(IEnumerable<string> names) =>
        Directory.EnumerateFiles(path, "*", SearchOption.AllDirectories).Select(file => Path.GetRelativePath(path, file)).ToHashSet().SetEquals(names.Append(Mark));
}
