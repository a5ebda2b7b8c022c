using System.Collections;
using System.Text.Json;
using KX.Core;
using KX.Utility;
using Velmora.Manager;

namespace KX.Manager;

/// <summary>
/// Downloads the list of game servers for the login screen. Scripts start the download, and get the result as a message, such as
/// "SERVER_LIST_LOADED".
/// </summary>
[Exposed]
public partial class ServerListUpdater
{
    private const float Timeout = 5;

    [Exposed] public static ServerListUpdater instance { get; } = new();

    /// <summary>The game servers, by the group in which they are listed.</summary>
    [Exposed] public static Dictionary<string, List<ServerList>> servDict { get; private set; } = [];

    /// <summary>The whitelist of accounts that may log in to servers that are not open yet. Only stored, for scripts.</summary>
    [Exposed] public static string whiteAccounts { get; private set; } = "";

    /// <summary>Whether the client's IP address is on the whitelist. Only stored, for scripts.</summary>
    [Exposed] public static bool isWhiteIp { get; private set; }

    /// <summary>The client's public IP address, as returned by <see cref="UpdaterHandler.UpdaterConfig.getipUrl"/>.</summary>
    public static string myIp { get; set; } = "";

    public IUpdaterHandler updaterHandler { get; set; } = null!;

    private static UpdaterHandler.UpdaterConfig Config => UpdaterHandler.UpdaterConfig.Current;

    private static string OverrideFile => $"{Folders.Lasting}/temp_server_list_info.json";

    /// <summary>Clears <see cref="servDict"/>, and copies the packaged server list to the disk if there is none yet.</summary>
    public IEnumerator Initialize()
    {
        servDict = [];
        if (!File.Exists(updaterHandler.serverListFile)) yield return LoadBuildInServerList();
    }

    /// <summary>Starts to download the server list. On the developer's internal network, loads it from the disk instead.</summary>
    [Exposed]
    public void StartDownloadList()
    {
        if (!Config.isInside) Facade.GetManager<AsyncRequestManager>().StartRoutine(DownloadServerList());
        else NotifyScripts(GetServerListInside() ? "SERVER_LIST_LOADED" : "SERVER_LIST_DLOAD_ERR");
    }

    private IEnumerator LoadBuildInServerList()
    {
        string path = updaterHandler.serverListBuildInFile;
        using var loader = new BuildInFileLoader(path);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(loader);
        if (loader.state == BuildInFileLoader.RequestState.Success) SafeFile.Write(updaterHandler.serverListFile, loader.data!);
        else GameLog.LogError($"{path}{loader.error}");
    }

    /// <summary>Loads the server list from the disk, for the developer's internal network. False when it is missing or damaged.</summary>
    private bool GetServerListInside()
    {
        string text = "";
        try
        {
            text = File.ReadAllText(updaterHandler.serverListFile);
            servDict = ReadGroups(text);
            return true;
        }
        catch (Exception exception) when (exception is JsonException or IOException or UnauthorizedAccessException)
        {
            LogInvalidList(text, exception);
            return false;
        }
    }

    // ---- The download ----------------------------------------------------------------------------------------

    private IEnumerator DownloadServerList()
    {
        GameLog.Log($"{LogTexts.ServerListBegins}updaterHandler.serverListURL:{updaterHandler.serverListURL} PUtil.isInSide:{Config.isInside}");
        ClientBuild.InitializeFromDevice();

        using var address = new WebRequest(WebCall.Get(Config.getipUrl), Timeout);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(address);
        if (address.state != WebRequest.RequestState.Success)
        {
            GameLog.Log($"{LogTexts.NoOwnAddress}{address.error}");
            NotifyScripts("SERVER_LIST_DLOAD_ERR");
            yield break;
        }

        myIp = address.text!.Trim();
        using var list = new WebRequest(WebCall.Get(AddParam2ServerListUrl(updaterHandler.serverListURL)), Timeout);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(list);
        if (list.state != WebRequest.RequestState.Success)
        {
            StartupTelemetry.Send(23);
            GameLog.Log($"{LogTexts.NoServerList}{list.error}");
            NotifyScripts("SERVER_LIST_DLOAD_ERR");
            yield break;
        }

        NotifyScripts(ApplyResponse(list.text!));
    }

    /// <summary>
    /// Applies the server list and whitelist of a response, or only the list in <see cref="OverrideFile"/> if that exists, and saves the list.
    /// Returns the message that notifies scripts of the result.
    /// </summary>
    internal string ApplyResponse(string answer)
    {
        servDict = [];
        isWhiteIp = false;
        try
        {
            if (File.Exists(OverrideFile)) servDict = ReadGroups(File.ReadAllText(OverrideFile));
            else if (answer.AsSpan().Trim().TrimStart('[').TrimEnd(']').Trim().Length > 0 && !TryApplyPublicList(answer)) return "SERVER_LIST_DLOAD_DISABLE";
        }
        catch (JsonException exception)
        {
            LogInvalidList(answer, exception);
            return "SERVER_LIST_DLOAD_ERR";
        }

        if (servDict.Count == 0) return "SERVER_LIST_DLOAD_EMPTY";
        SaveList();
        return "SERVER_LIST_LOADED";
    }

    /// <summary>Saves the server list. A failure is only logged, since the game can use the list all the same.</summary>
    private void SaveList()
    {
        try
        {
            UpdateJson.Save(updaterHandler.serverListFile, servDict);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            GameLog.LogError(FileProblem.Explain(exception, Folders.Lasting));
        }
    }

    private static bool TryApplyPublicList(string answer)
    {
        var info = UpdateJson.Read<OutServerInfo>(answer);
        // Compares whole addresses: "1.2.3.4" must not match "11.2.3.40", nor an unknown address any entry.
        isWhiteIp = myIp.Length > 0 && (info.whiteip ?? "").Split([',', ';', '|', ' ', '\n', '\r', '\t']).Contains(myIp);
        servDict = info.serverlist ?? [];
        if (servDict.Count == 0) return false;
        if (!string.IsNullOrEmpty(info.white_account)) whiteAccounts = info.white_account;
        return true;
    }

    /// <summary>Returns the address of the player's server list, in the format that <see cref="IUpdaterHandler.serverListSwitch"/> selects.</summary>
    /// <param name="url">The address without parameters. With switch 0, <see cref="IUpdaterHandler.serverListURL"/> is used instead.</param>
    internal string AddParam2ServerListUrl(string url)
    {
        string openId = Uri.EscapeDataString(PlayerAccount.Current.OpenId);
        string result = updaterHandler.serverListSwitch switch
        {
            0 => updaterHandler.serverListURL.Replace(".json", $"{ClientBuild.ChannelId}.json"),
            2 => $"{url}?openid={openId}&areaid={PlayerAccount.Current.Channel}&platid=1&v={UpdaterHandler.TimeStamp}",
            _ => $"{url}?openid={openId}&pid={ClientBuild.ChannelId}&v={UpdaterHandler.TimeStamp}",
        };
        GameLog.Log($"Total DownloadServerList = {result}");
        return result;
    }

    private static Dictionary<string, List<ServerList>> ReadGroups(string text) => UpdateJson.Read<Dictionary<string, List<ServerList>>>(text);

    private void LogInvalidList(string text, Exception exception) => GameLog.LogError($"{updaterHandler.serverListURL}\n{text}\n{exception.Message}");

    private static void NotifyScripts(string message) => Facade.instance?.SendMessageCommand(message);

    /// <summary>The server's JSON response, with the server list and whitelists.</summary>
    private sealed class OutServerInfo
    {
        public Dictionary<string, List<ServerList>>? serverlist { get; init; }

        public string? whiteip { get; init; }

        public string? white_account { get; init; }
    }
}
