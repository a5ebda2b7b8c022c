using System.Collections;
using System.IO.Compression;
using System.Security.Cryptography;
using KX.Const;

namespace KX.Manager;

/// <summary>Puts the scripts of the package where they run from, and keeps them up to date.</summary>
public class LuaUpdater
{
    private const string Archive = "lua64.zip";

    public static LuaUpdater instance { get; } = new();

    public IUpdaterHandler updaterHandler { get; set; } = null!;

    public UpdaterModel updaterModel { get; set; } = null!;

    public bool newVersionAvailable { get; private set; }

    /// <summary>Unpacks the scripts of the package, unless they are there already.</summary>
    public IEnumerator PreUnZipLua()
    {
        if (!PackagedFiles.TryFind(Archive, out string? archive)) throw new FileNotFoundException($"The game lacks its file {Archive}. Install it anew.");
        string digest = Convert.ToHexString(SHA256.HashData(File.ReadAllBytes(archive)));
        // Written last: where it stands, the unpacking came to its end.
        string mark = Path.Combine(LuaConst.luaScriptDir, ".unpacked");
        if (File.Exists(mark) && File.ReadAllText(mark) == digest) yield break;

        if (Directory.Exists(LuaConst.luaScriptDir)) Directory.Delete(LuaConst.luaScriptDir, recursive: true);
        ZipFile.ExtractToDirectory(archive, LuaConst.luaScriptDir);
        File.WriteAllText(mark, digest);
    }

    public IEnumerator PreUnZipLua_SurgelTorrin() => PreUnZipLua();

    public IEnumerator Initialize()
    {
        yield break;
    }

    public IEnumerator CheckLuaUpdate()
    {
        yield break;
    }

    public IEnumerator LuaUpdateRoutine()
    {
        yield break;
    }
}
