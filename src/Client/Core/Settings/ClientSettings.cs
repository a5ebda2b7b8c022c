using System.Text.Json;
using System.Text.Json.Nodes;
using KX.Core;

namespace KX.Const;

/// <summary>The settings of a deployment: addresses, keys and developer switches.</summary>
/// <remarks>
/// Read from up to three files. Each overrides values of those before it: "client_settings.json" in the game's package, the file of the same name
/// in the folder for persistent data, and the one that the option "--settings FILE" names. Secret keys belong in the second file.
/// </remarks>
internal sealed record ClientSettings
{
    private const string FileName = "client_settings.json";

    private static readonly JsonSerializerOptions form = new() { PropertyNameCaseInsensitive = true };

    private static ClientSettings? current;

    static ClientSettings() => Facade.Over += static () => current = null;

    public static ClientSettings Current { get => current ??= Load(); set => current = value; }

    /// <summary>The publisher's id for this kind of build; see <see cref="KX.Manager.PlatformEnum"/>.</summary>
    public int PlatformId { get; init; } = 8;

    /// <summary>The publisher's id for the app store that the build came from; -1 and 9999 are developer builds.</summary>
    public int ChannelId { get; init; } = -1;

    /// <summary>The server for error reports, such as "http://reports.example:8080". Empty: none are sent.</summary>
    public string ErrorReportServer { get; init; } = "";

    /// <summary>The address for reports about the steps of the start-up that players reach. Empty: none are sent.</summary>
    public string StepReportAddress { get; init; } = "";

    /// <summary>The address to which players' log files are uploaded on request.</summary>
    public string LogUploadAddress { get; init; } = "";

    /// <summary>The id of the access key for an object storage (OSS). Only stored: log files go to <see cref="LogUploadAddress"/>.</summary>
    public string OssAccessKeyId { get; init; } = "";

    /// <summary>The secret of the access key for an object storage (OSS). Only stored, like <see cref="OssAccessKeyId"/>.</summary>
    public string OssAccessKeySecret { get; init; } = "";

    /// <summary>The server of the announcements that players see before the login.</summary>
    public string NoticeServer { get; init; } = "";

    /// <summary>The server from which the game downloads the list of devices with early access.</summary>
    public string WebConfigServer { get; init; } = "";

    /// <summary>A part of the model names of devices on which scripts should not use colour grading. Empty: they may use it everywhere.</summary>
    public string UngradedModel { get; init; } = "";

    // ---- The game server -------------------------------------------------------------------------------------

    /// <summary>The address to use for all servers of the server directory, such as "127.0.0.1:7350". Empty: each has its own.</summary>
    public string GameServer { get; init; } = "";

    /// <summary>The RSA key, in Base64, that encrypts messages to the server before there is a session key.</summary>
    public string RsaServerPublicKey { get; init; } = "";

    /// <summary>
    /// The RSA key, in Base64, that decrypts messages from the server before there is a session key. Servers that don't encrypt need none.
    /// </summary>
    public string RsaClientPrivateKey { get; init; } = "";

    /// <summary>Whether the size of every sent and received network frame is logged.</summary>
    public bool LogTraffic { get; init; }

    // ---- The developer's console -----------------------------------------------------------------------------

    /// <summary>Whether a developer may run script commands through a socket.</summary>
    public bool ConsoleSocket { get; init; }

    /// <summary>The address on which the game listens for the developers' console. Any address but the loopback one requires a token.</summary>
    public string ConsoleAddress { get; init; } = "127.0.0.1";

    public int ConsolePort { get; init; } = 8890;

    /// <summary>The token that a developers' console must send first, on a line of its own. Not used on the loopback address.</summary>
    public string ConsoleToken { get; init; } = "";

    /// <summary>The address of a log viewer to which developer builds send their log, such as "192.168.0.5:2010". Empty: none.</summary>
    public string LogViewer { get; init; } = "";

    /// <summary>The folder to which developer tools export generated scripts, relative to the program. Empty: no export.</summary>
    public string ExportFolder { get; init; } = "";

    /// <summary>A line of Lua that runs in developer builds after the start of the scripts, for example to open a test scene.</summary>
    public string DeveloperStart { get; init; } = "";

    // ---- Accounts and servers --------------------------------------------------------------------------------

    /// <summary>Seconds until a login without an answer counts as failed, including the time in which the player types.</summary>
    public double LoginPatience { get; init; } = 60;

    /// <summary>The game's id in the publisher's kits.</summary>
    public long CloudGameId { get; init; }

    /// <summary>The game's key for the publisher's cloud kit.</summary>
    public string CloudGameKey { get; init; } = "";

    /// <summary>The host of the directory of game servers for the released game.</summary>
    public string DirectoryHost { get; init; } = "";

    /// <summary>The host of the directory of pre-release game servers.</summary>
    public string DirectoryPreReleaseHost { get; init; } = "";

    /// <summary>The host of the login queue for full servers.</summary>
    public string QueueHost { get; init; } = "";

    /// <summary>The game's key for the publisher's voice kit.</summary>
    public string VoiceKey { get; init; } = "";

    /// <summary>The server for voice messages if the publisher's voice kit is missing, such as "http://127.0.0.1:7351/". Empty: none.</summary>
    public string VoiceServer { get; init; } = "";

    // ---- Sharing through the publishers' channels ------------------------------------------------------------

    /// <summary>The name of the regional publisher's channel; empty if there is none.</summary>
    public string RegionalChannel { get; init; } = "";

    /// <summary>The link in invitations to the game that players send through the channel "Zoffa".</summary>
    public string ZoffaInvitation { get; init; } = "";

    public string ZoffaCardTemplate { get; init; } = "";

    public string ZoffaCardApplication { get; init; } = "";

    public string ZoffaCardPicture { get; init; } = "";

    public string ZoffaCardLink { get; init; } = "";

    /// <summary>Returns only the type's name. The default of a record would print all values, including keys.</summary>
    public override string ToString() => nameof(ClientSettings);

    private static ClientSettings Load()
    {
        var values = new JsonObject(new JsonNodeOptions { PropertyNameCaseInsensitive = true });
        if (PackagedFiles.TryFind(FileName, out string? packaged)) Merge(packaged, values);
        string own = Path.Combine(Folders.Lasting, FileName);
        if (File.Exists(own)) Merge(own, values);
        var options = Application.Options.ForGame;
        for (int i = 1; i < options.Count; i++)
            if (options[i - 1] == "--settings") Merge(options[i], values);
        return values.Deserialize<ClientSettings>(form)!;
    }

    private static void Merge(string file, JsonObject values)
    {
        try
        {
            var found = JsonNode.Parse(File.ReadAllText(file), documentOptions: RelaxedJson.Form)?.AsObject() ?? [];
            // Throws here for a value of the wrong type, so that the error names the file.
            found.Deserialize<ClientSettings>(form);
            foreach (var (name, value) in found) values[name] = value?.DeepClone();
        }
        catch (Exception exception) when (exception is JsonException or IOException or UnauthorizedAccessException or InvalidOperationException or ArgumentException)
        {
            Log.Error($"The settings in {file} can't be read and are ignored: {exception.Message}");
        }
    }
}
