using System.Text.Json;
using KX.Manager;

namespace Startup;

/// <summary>The part of the server's update configuration that is needed before the game is loaded. The game reads the rest later.</summary>
internal sealed class UpdateConfiguration
{
    private const string ChosenFolderKey = "VersionType_New";

    public bool enableUpdater = false;
    public string androidMainUrl = "";
    public string appVersion = "";
    public string apkVersion = "";
    public string redirectUrl = "";

    /// <summary>The server's default folder for updates. A folder in the stored settings takes precedence.</summary>
    private string folder = UpdateAddresses.UsualKind;

    /// <summary>Downloads the update configuration. If the data folder has a file "update_temp.json", that is read instead.</summary>
    /// <param name="timeout">Seconds without progress after which each request fails.</param>
    public static async Task<UpdateConfiguration> Fetch(string server, PkgVersion package, double timeout)
    {
        string own = Path.Combine(Folders.Lasting, "update_temp.json"), folder = UpdateAddresses.UsualKind;
        if (File.Exists(own)) return LenientJson.Read<UpdateConfiguration>(await File.ReadAllTextAsync(own));

        // The game itself uses the same addresses later.
        string address = UpdateAddresses.Configuration(server);
        if (!string.IsNullOrEmpty(package.buildJob))
        {
            string channel = $"android{package.flag}";
            if (!StoredSettings.Has(ChosenFolderKey)) folder = FolderIn(await Get(UpdateAddresses.ConfigurationFolder(server, channel), timeout));
            address = UpdateAddresses.Configuration(server, channel, StoredSettings.GetText(ChosenFolderKey, folder));
        }

        var configuration = LenientJson.Read<UpdateConfiguration>(await Get(address, timeout));
        if (configuration.redirectUrl.Length > 0 && configuration.appVersion == package.version) configuration = LenientJson.Read<UpdateConfiguration>(await Get(configuration.redirectUrl, timeout));
        configuration.folder = folder;
        return configuration;
    }

    public UpdateAddresses AddressesOf(PkgVersion package) =>
        new(androidMainUrl, StoredSettings.GetText(ChosenFolderKey, folder), appVersion.Length > 0 ? appVersion : package.buildVer);

    private static string FolderIn(string text)
    {
        using var answer = JsonDocument.Parse(text);
        return answer.RootElement.TryGetProperty("default_folder", out var folder) && SafePath.IsPlainName($"{folder}") ? $"{folder}" : UpdateAddresses.UsualKind;
    }

    private static async Task<string> Get(string address, double timeout)
    {
        using var call = WebCall.Get($"{address}?v={Environment.TickCount64}");
        call.Timeout = timeout;
        return await call.SendAsync() is { } error ? throw new IOException($"{Secrets.WithoutQuery(address)}: {error}") : call.Text;
    }
}
