namespace Startup;

/// <summary>The addresses of files on an update server. Clients download from there, and the publishing tool writes there.</summary>
/// <param name="Root">The base address of all updates.</param>
/// <param name="Kind">The folder for a kind of release on the server, by default <see cref="UsualKind"/>.</param>
/// <param name="Build">The build that the updates are for.</param>
public sealed record UpdateAddresses(string Root, string Kind, string? Build)
{
    /// <summary>The default kind of release, and the name of a local folder for downloads.</summary>
    public const string UsualKind = "STAB";

    public static UpdateAddresses None { get; } = new("", "", null);

    /// <summary>The address of the edition's version and the digests of its file lists.</summary>
    public string Edition => $"{Base}edition.json";

    /// <summary>The address of the list of the game's code files, which are in the same folder.</summary>
    public string Code => $"{Base}code/files.json";

    public string Patches => $"{Base}patchinfo/";

    public string Scripts => $"{Base}patchlua/";

    public string PatchList => $"{Patches}patch_list.json";

    /// <summary>The address of the list of all current bundles. For small packages, which have no patches.</summary>
    public string AllBundles => $"{Patches}/res_files_diff_info.json";

    private string Base => $"{WithSlash(Root)}{Kind}/{Build}/";

    /// <summary>Returns the address of the update configuration for packages without a channel.</summary>
    public static string Configuration(string server) => $"{WithSlash(server)}update.json";

    /// <summary>Returns the address of the file that names a channel's default update folder.</summary>
    public static string ConfigurationFolder(string server, string channel) => WithSlash(server) + $"update_{channel}/vercfg.json".ToLowerInvariant();

    public static string Configuration(string server, string channel, string folder) =>
        WithSlash(server) + $"update_{channel}/{folder}.json".ToLowerInvariant();

    /// <summary>Returns the address of a channel's file for the publisher's kits. By default, that is their list of files.</summary>
    public static string Kit(string server, string channel, string name = "files.json") => $"{WithSlash(server)}kit/{channel}/{Escape(name)}";

    public string CodeFile(string name) => $"{Base}code/{Escape(name)}";

    /// <summary>Returns the address of the list of scripts. Servers expect the double slash in it.</summary>
    /// <param name="kind">The kind of scripts, like "lua64".</param>
    public string ScriptList(string kind) => $"{Scripts}/{kind}_files.json";

    public string Script(string kind, string name) => $"{Scripts}{kind}patch/{Escape(name)}";

    public string PatchFile(string? patch, string path) => $"{Patches}/res_{patch}/{Escape(path)}";

    /// <summary>Returns the address of the list of one sub-package, counted from 1.</summary>
    public string SubPackage(int number) => $"{Patches}res_files_{number}.json";

    public string Bundle(string path) => $"{Patches}/SmallBundles/{Escape(path)}";

    /// <summary>Returns the name by which an edition lists the file at an address.</summary>
    public string NameOf(string address) => FileOf(address, Base);

    /// <summary>Returns the path of the file at an address, relative to <paramref name="root"/>, the address of a folder.</summary>
    public static string FileOf(string address, string root) =>
        string.Join('/', Uri.UnescapeDataString(address[WithSlash(root).Length..]).Split('/', StringSplitOptions.RemoveEmptyEntries));

    /// <summary>Escapes a path for an address, since file names may contain characters like "#".</summary>
    private static string Escape(string path) => string.Join('/', path.Split('/').Select(Uri.EscapeDataString));

    private static string WithSlash(string address) => address.Length == 0 || address.EndsWith('/') ? address : $"{address}/";
}
