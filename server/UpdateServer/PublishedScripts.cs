using System.IO.Compression;

namespace UpdateServer;

/// <summary>Publishes the Lua scripts.</summary>
public sealed class PublishedScripts(Site site)
{
    /// <summary>The file name of the archive with a packed game's scripts.</summary>
    public const string Archive = $"{Kind}.zip";

    private const string Kind = "lua64", PackedList = $"{Kind}_files.json";

    public string List => site.Addresses.ScriptList(Kind);

    public string AddressOf(string name) => site.Addresses.Script(Kind, name);

    /// <summary>Returns the players' scripts of a packed game, without those for developers.</summary>
    public static Dictionary<string, byte[]> Read(string game)
    {
        var plan = PackagePlan.Read(game);
        using var zip = ZipFile.OpenRead(Path.Combine(game, Archive));
        return zip.Entries.Where(entry => entry.Name.Length > 0 && entry.FullName != PackedList && plan.IsForPlayers(entry.FullName)).ToDictionary(
            static entry => entry.FullName,
            static entry =>
            {
                byte[] content = new byte[entry.Length];
                using var packed = entry.Open();
                packed.ReadExactly(content);
                return content;
            });
    }

    public static FileRecords ListOf(Dictionary<string, byte[]> scripts)
    {
        var list = new FileRecords();
        foreach (var (name, content) in scripts) list.Add(name, content);
        return list;
    }

    /// <summary>Writes an archive with the players' scripts of a packed game.</summary>
    /// <param name="game">The folder of the packed game.</param>
    public static void Pack(string game, string file)
    {
        var scripts = Read(game);
        using var zip = new ZipArchive(File.Create(file), ZipArchiveMode.Create);
        foreach (var (name, content) in scripts) Add(name, content);
        Add(PackedList, ListOf(scripts).ToJson());

        void Add(string name, byte[] content)
        {
            using var entry = zip.CreateEntry(name).Open();
            entry.Write(content);
        }
    }

    /// <summary>Publishes the scripts with a signed list.</summary>
    /// <param name="version">A number higher than that of any published version.</param>
    public void Write(Dictionary<string, byte[]> scripts, int version)
    {
        foreach (var (name, content) in scripts) site.Write(site.PathOf(AddressOf(name)), content);
        site.WriteSigned(List, ListOf(scripts).ToJson(version));
        site.Settings["luaVersion"] = version;
    }
}
