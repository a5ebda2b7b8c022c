using System.Collections;
using System.Globalization;
using System.Text.Json;
using KX;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Startup;
using VantkitVelmora;

namespace Velmora.Manager;

/// <summary>Reads the version of the installed package, and its update configuration from the server.</summary>
public partial class UpdaterHandler : IUpdaterHandler
{
    private const string ChosenFolderKey = "VersionType_New";
    private const float Timeout = 15;

    /// <summary>The address of the server that has the update configuration.</summary>
    private string server = "";

    static UpdaterHandler() => Facade.Over += static () => (ServerFolder, serverConfigMarker) = (UpdateAddresses.UsualKind, 0);

    /// <summary>
    /// The name of the server folder with the updates for this kind of build. The player's settings can name another one.
    /// </summary>
    internal static string ServerFolder { get; set; } = UpdateAddresses.UsualKind;

    /// <summary>If not 0, <see cref="FindFolder"/> uses the update folder that the server names, otherwise the usual one.</summary>
    public static int serverConfigMarker { get; set; }

    public bool enableUpdater { get; private set; }

    public PkgVersion pkgVer { get; private set; } = new();

    /// <summary>The update configuration; null until one was read.</summary>
    public UpdaterConfig? config { get; private set; }

    public string serverListURL { get; private set; } = "";

    public int serverListSwitch { get; private set; }

    /// <summary>The current time, as a parameter for web addresses. It prevents caches from answering with an old copy.</summary>
    /// <remarks>It has the minutes in place of the month: servers have always received it like this.</remarks>
    internal static string TimeStamp => DateTime.Now.ToString("yyyymmddhhmmss", CultureInfo.InvariantCulture);

    // ---- The game's own updaters -----------------------------------------------------------------------------

    public IEnumerator Initialize(InitSceneUIManager initSceneUIManager)
    {
        yield return LoadBuildInPkgInfo();
        ClientBuild.Flag = pkgVer.flag;
        yield return Load($"{PackagedFiles.Address}/update.txt", text => server = text.Trim());

        string ownFile = $"{Folders.Lasting}/update_temp.json";
        if (File.Exists(ownFile) && TryApply(ownFile, File.ReadAllText(ownFile)))
        {
            Finish();
            yield break;
        }

        string address = UpdateAddresses.Configuration(server);
        if (!string.IsNullOrEmpty(pkgVer.buildJob))
        {
            yield return FindFolder();
            address = UpdateAddresses.Configuration(server, Channel, RemoteFolder());
            GameLog.Log($"2.1.updateUrl:{address}");
        }

        yield return Load($"{address}?v={TimeStamp}", text => ApplyResponse(address, text));
        GameLog.Log($"{LogTexts.IsRedirected}Application.version:{Application.Version},config.appVersion：{config!.appVersion}，config.redirectUrl：{config.redirectUrl} ");
        if (config.appVersion == Application.Version && !string.IsNullOrEmpty(config.redirectUrl)) yield return RedirectUrlInfo(config.redirectUrl);
        config.enableUpdater = config.enableUpdater && IsValidAddress(config.androidMainUrl);
        Finish();
    }

    /// <summary>
    /// Asks the server for the folder with the updates. Sets <see cref="ServerFolder"/>, and also the player's setting if that is empty.
    /// </summary>
    private IEnumerator FindFolder()
    {
        string address = $"{UpdateAddresses.ConfigurationFolder(server, Channel)}?v={TimeStamp}";
        GameLog.Log($"2.serCfgUrl={address}");
        yield return Load(address, static text =>
        {
            string folder = UpdateJson.Read<Dictionary<string, JsonElement>>(text).TryGetValue("default_folder", out var value) ? value.ToString() : "";
            ServerFolder = serverConfigMarker != 0 && SafePath.IsPlainName(folder) ? folder : UpdateAddresses.UsualKind;
        });

        if (PrefsUtil.GetString(ChosenFolderKey, "").Length == 0) PrefsUtil.SetString(ChosenFolderKey, ServerFolder);
    }

    private IEnumerator RedirectUrlInfo(string url)
    {
        GameLog.Log($"RedirectUrl Start ---{url}");
        // A retry can't correct an invalid address, so the game starts without updates.
        if (IsValidAddress(url)) yield return Load($"{url}?v={TimeStamp}", text => ApplyResponse(url, text));
        else config!.enableUpdater = false;
    }

    /// <summary>Whether an address is absolute and uses http, https or file. Logs an error if not.</summary>
    private static bool IsValidAddress(string address)
    {
        if (address.Contains("://") && Uri.TryCreate(address, UriKind.Absolute, out var place) && place.Scheme is "http" or "https" or "file") return true;
        GameLog.LogError($"The update configuration has an invalid address: {address}");
        return false;
    }

    /// <summary>
    /// Applies a configuration from the server. An invalid one is logged, and the previous one stays. Without a previous one, updates are disabled.
    /// Throws an <see cref="InvalidDataException"/> if the text is a web page.
    /// </summary>
    private void ApplyResponse(string address, string text)
    {
        // A captive portal: some networks answer every request with a web page until the player has logged in there.
        if (text.AsSpan().TrimStart() is ['<', '!' or '?' or (>= 'A' and <= 'Z') or (>= 'a' and <= 'z'), ..]) throw new InvalidDataException("The answer is a web page, not a configuration.");
        if (!TryApply(address, text)) config ??= UpdaterConfig.Current = new UpdaterConfig();
    }

    private void Apply(string text)
    {
        config = UpdaterConfig.Current = LenientJson.Read<UpdaterConfig>(text);
        (WendrelGlobalConf.TreeId, WendrelGlobalConf.IsReleased) = (config.serverMapTreeId, config.vantkitDirReleaseUrl != 0);
    }

    private bool TryApply(string path, string text)
    {
        try
        {
            Apply(text);
            return true;
        }
        catch (JsonException exception)
        {
            GameLog.LogError($"{path}\n{exception.Message}");
            return false;
        }
    }

    private void Finish()
    {
        if (config is null) return;
        PVersion.InitServerPkgVersion(config.appVersion);
        PVersion.InitServerLuaVersion(config.luaVersion);
        PVersion.InitServerResVersion(config.resVersion);
        enableUpdater = config.enableUpdater;
        serverListSwitch = config.serverListSwitch;
        serverListURL = (serverListSwitch == 1 ? config.serverListURL : config.serverListURL2) ?? "";
        GameLog.Log($"4.enableUpdater:{enableUpdater},serverListURL：{config.serverListURL},appVersion {config.appVersion},LuaVersion {config.luaVersion},resVersion {config.resVersion} ");
        GameLog.Log($"4.1.loginUrl:{config.loginUrl},getipUrl：{config.getipUrl} ");
    }

    /// <summary>
    /// Loads a text from the server or a file. After each failure the player is asked to retry, since the start can't continue without the text.
    /// </summary>
    /// <param name="take">Gets the text. An exception in it counts as a failure.</param>
    private static AsyncRequestEnumerator Load(string address, Action<string> take)
    {
        var request = new ForceSuccessRequest();
        request.Init(
            () => new WebRequest(WebCall.Get(address), Timeout),
            static answer => ((WebRequest)answer).state == WebRequest.RequestState.Success,
            answer => take(((WebRequest)answer).text!),
            static answer => answer.Dispose());
        return Facade.GetManager<AsyncRequestManager>().StartRequest(request);
    }

    // ---- The packaged version --------------------------------------------------------------------------------

    private IEnumerator LoadBuildInPkgInfo()
    {
        using var loader = new BuildInFileLoader(pkgVerBuildInFile);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(loader);
        if (loader.state != BuildInFileLoader.RequestState.Success)
        {
            GameLog.LogError($"{pkgVerBuildInFile}{loader.error}");
            yield break;
        }

        try
        {
            pkgVer = UpdateJson.Read<PkgVersion>(loader.text);
            GameLog.Log($"1.LoadBuildInPkgInfo pkgVerBuildInFile :{pkgVerBuildInFile} pkgVer.patchPath:{pkgVer.patchPath}");
        }
        catch (JsonException exception)
        {
            GameLog.LogError($"{pkgVerBuildInFile}{exception.Message}");
        }
    }

    // ---- The publisher's kits --------------------------------------------------------------------------------

    /// <summary>Reads the update configuration that the update kit has downloaded. If it is missing or invalid, an error is logged.</summary>
    /// <param name="initSceneUIManager">Ignored.</param>
    public IEnumerator Initialize_Torrin(InitSceneUIManager initSceneUIManager)
    {
        string path = $"{Folders.Lasting}/{TorrinUpDater.gameConfigPath}";
        if (!File.Exists(path)) GameLog.LogError($"{LogTexts.NoConfigurationOfKit}{path}");
        else if (TryApply(path, File.ReadAllText(path))) ServerFolder = config!.ZoffatribeUrl;
        Finish();
        yield break;
    }

    public IEnumerator PreLoadBuildInPkgInfoForTorrin()
    {
        GameLog.Log("torrinLog", " PreLoadBuildInPkgInfoForTorrin called");
        yield return LoadBuildInPkgInfo();
        ClientBuild.Flag = pkgVer.flag;
        yield return LoadSurgelTorrinChannelData();
    }

    /// <summary>Sets the ids and server addresses of the publisher's kits to those of this package's distribution channel.</summary>
    private IEnumerator LoadSurgelTorrinChannelData()
    {
        using var loader = new BuildInFileLoader(surgelTorrinChannelFile);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(loader);
        try
        {
            if (loader.state != BuildInFileLoader.RequestState.Success) GameLog.LogError($"{surgelTorrinChannelFile}{loader.error}");
            else if (UpdateJson.Read<Dictionary<string, SurgelTorrinConfig>>(loader.text).TryGetValue(pkgVer.flag ?? "", out var channel)) channel.Apply();
            else GameLog.LogError($"{LogTexts.NoChannelOfKit}{pkgVer.flag}");
        }
        catch (JsonException exception)
        {
            GameLog.LogError($"{surgelTorrinChannelFile}{exception.Message}");
        }
    }
}
