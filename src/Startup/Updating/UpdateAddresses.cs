namespace Startup;

/// <summary>Where everything lies on an update server. Clients ask there, and publishing writes there.</summary>
/// <param name="Root">What the addresses of all patches start with.</param>
/// <param name="Kind">The folder of this kind of resources.</param>
/// <param name="Build">Which build the patches are for.</param>
public sealed record UpdateAddresses(string Root, string Kind, string? Build)
{
    /// <summary>Clients ask for this kind unless their settings name another, and keep what they have in a folder of that name.</summary>
    public const string UsualKind = "STAB";

    public static UpdateAddresses None { get; } = new("", "", null);

    /// <summary>Says which of the lists belong together.</summary>
    public string Edition => $"{Base}edition.json";

    /// <summary>The list of the game's own code. That lies beside it.</summary>
    public string Code => $"{Base}code/files.json";

    public string Patches => $"{Base}patchinfo/";

    public string Scripts => $"{Base}patchlua/";

    public string PatchList => $"{Patches}patch_list.json";

    /// <summary>The list of all bundles as they are now, for packages that have no patches.</summary>
    public string AllBundles => $"{Patches}/res_files_diff_info.json";

    private string Base => $"{WithSlash(Root)}{Kind}/{Build}/";

    /// <summary>What the game's own configuration is called, for the packages that have no build job.</summary>
    public static string Configuration(string server) => $"{WithSlash(server)}update.json".ToLowerInvariant();

    /// <summary>Tells in which folder a channel finds its configuration.</summary>
    public static string ConfigurationFolder(string server, string channel) => $"{WithSlash(server)}update_{channel}/vercfg.json".ToLowerInvariant();

    public static string Configuration(string server, string channel, string folder) =>
        $"{WithSlash(server)}update_{channel}/{folder}.json".ToLowerInvariant();

    /// <summary>What the publisher's kits bring: the list of a channel's files, or one of them. They lie beside it.</summary>
    public static string Kit(string server, string channel, string name = "files.json") => $"{WithSlash(server)}kit/{channel}/{Escape(name)}";

    public string CodeFile(string name) => $"{Base}code/{Escape(name)}";

    // Servers know these with the doubled slash.
    public string ScriptList(string kind) => $"{Scripts}/{kind}_files.json";

    public string Script(string kind, string name) => $"{Scripts}{kind}patch/{Escape(name)}";

    public string PatchFile(string? patch, string path) => $"{Patches}/res_{patch}/{Escape(path)}";

    /// <summary>The list of one sub-package, counted from 1.</summary>
    public string SubPackage(int number) => $"{Patches}res_files_{number}.json";

    public string Bundle(string path) => $"{Patches}/SmallBundles/{Escape(path)}";

    /// <summary>What an edition calls the list at an address.</summary>
    public string NameOf(string address) => FileOf(address, Base);

    /// <summary>The file below the server's folder that answers an address.</summary>
    public static string FileOf(string address, string root) =>
        string.Join('/', Uri.UnescapeDataString(address[WithSlash(root).Length..]).Split('/', StringSplitOptions.RemoveEmptyEntries));

    /// <summary>Names of files may hold what has a meaning in addresses, like the "#" of a level's variants.</summary>
    private static string Escape(string path) => string.Join('/', path.Split('/').Select(Uri.EscapeDataString));

    private static string WithSlash(string address) => address.Length == 0 || address.EndsWith('/') ? address : $"{address}/";
}
