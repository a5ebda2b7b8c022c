using System.Text.Json;
using System.Text.Json.Nodes;
using KX.Core;

namespace KX.Const;

/// <summary>What each deployment decides for itself: addresses, keys and developer switches.</summary>
/// <remarks>
/// A file "client_settings.json" comes with the game. One in the folder for lasting data goes over it, value by value:
/// that is the place for keys, which never belong in the package. The option "--settings FILE" puts one more over both, for this run.
/// </remarks>
internal sealed record ClientSettings
{
    private const string FileName = "client_settings.json";

    private static readonly JsonSerializerOptions form = new() { PropertyNameCaseInsensitive = true };

    private static ClientSettings? current;

    static ClientSettings() => Facade.Over += static () => current = null;

    public static ClientSettings Current { get => current ??= Load(); set => current = value; }

    /// <summary>The publisher's number for this kind of build; 8 is the one that logs in through the account kit.</summary>
    public int PlatformId { get; init; } = 8;

    /// <summary>The publisher's number for the shop the build came from; -1 and 9999 are builds for developers.</summary>
    public int ChannelId { get; init; } = -1;

    /// <summary>Takes the reports of errors, such as "http://reports.example:8080". Empty: none are sent.</summary>
    public string ErrorReportServer { get; init; } = "";

    /// <summary>Is told how far players get on their way into the game. Empty: nobody is.</summary>
    public string StepReportAddress { get; init; } = "";

    /// <summary>Takes the log files that players are asked for.</summary>
    public string LogUploadAddress { get; init; } = "";

    /// <summary>The keys to the store that takes log files from the game itself.</summary>
    public string OssAccessKeyId { get; init; } = "";

    public string OssAccessKeySecret { get; init; } = "";

    /// <summary>Tells players the news before they log in.</summary>
    public string NoticeServer { get; init; } = "";

    /// <summary>Holds the configuration files that the game reads from the web.</summary>
    public string WebConfigServer { get; init; } = "";

    /// <summary>A part of the name of the one device model whose pictures are not graded.</summary>
    public string UngradedModel { get; init; } = "";

    // ---- The game server -------------------------------------------------------------------------------------

    /// <summary>Takes the place of all servers in the directory, such as "127.0.0.1:7350". Empty: players go where the directory leads.</summary>
    public string GameServer { get; init; } = "";

    /// <summary>Encrypts what the server gets before there is a session. Base64, like every key here.</summary>
    public string RsaServerPublicKey { get; init; } = "";

    /// <summary>Reads what servers encrypt for all clients before there is a session. Some never do.</summary>
    public string RsaClientPrivateKey { get; init; } = "";

    /// <summary>Whether a line is written for every frame that is sent or received.</summary>
    public bool LogTraffic { get; init; }

    // ---- The developer's console -----------------------------------------------------------------------------

    /// <summary>Whether a developer may talk to the scripts through a socket.</summary>
    public bool ConsoleSocket { get; init; }

    /// <summary>Where the console listens. Any address but the machine's own needs a token.</summary>
    public string ConsoleAddress { get; init; } = "127.0.0.1";

    public int ConsolePort { get; init; } = 8890;

    /// <summary>What a console has to send first, on a line of its own.</summary>
    public string ConsoleToken { get; init; } = "";

    /// <summary>A viewer that is sent every line of a developer's log, such as "192.168.0.5:2010".</summary>
    public string LogViewer { get; init; } = "";

    /// <summary>Where tools write scripts, such as the ways that birds fly: the folder of their sources, as the program's own folder sees it. Empty: they write none.</summary>
    public string ExportFolder { get; init; } = "";

    /// <summary>A line of Lua that runs for developers once the scripts have started, such as one that leads to a scene of theirs.</summary>
    public string DeveloperStart { get; init; } = "";

    // ---- Accounts and servers --------------------------------------------------------------------------------

    /// <summary>Seconds after which a log-in without an answer counts as failed. The player may be typing meanwhile.</summary>
    public double LoginPatience { get; init; } = 60;

    /// <summary>The game's number and key with the publisher's cloud kit.</summary>
    public long CloudGameId { get; init; }

    public string CloudGameKey { get; init; } = "";

    /// <summary>Where the kit finds the servers of the released game, and those that are tried out before.</summary>
    public string DirectoryHost { get; init; } = "";

    public string DirectoryPreReleaseHost { get; init; } = "";

    /// <summary>Where players wait for a full server.</summary>
    public string QueueHost { get; init; } = "";

    /// <summary>The game's key with the publisher's voice kit.</summary>
    public string VoiceKey { get; init; } = "";

    /// <summary>Keeps what players say where the voice kit has no service of its own, such as "http://127.0.0.1:7351/". Empty: nobody does.</summary>
    public string VoiceServer { get; init; } = "";

    // ---- Sharing through the publishers' channels ------------------------------------------------------------

    /// <summary>The channel that wants to know where a share comes from.</summary>
    public string RegionalChannel { get; init; } = "";

    /// <summary>The page of the game centre that an invitation leads to.</summary>
    public string ZoffaInvitation { get; init; } = "";

    public string ZoffaCardTemplate { get; init; } = "";

    public string ZoffaCardApplication { get; init; } = "";

    public string ZoffaCardPicture { get; init; } = "";

    public string ZoffaCardLink { get; init; } = "";

    /// <summary>Tells none of the values, as a record would: there are keys among them.</summary>
    public override string ToString() => nameof(ClientSettings);

    private static ClientSettings Load()
    {
        var values = new JsonObject(new JsonNodeOptions { PropertyNameCaseInsensitive = true });
        if (PackagedFiles.TryFind(FileName, out string? packaged)) Take(packaged, values);
        string own = Path.Combine(Folders.Lasting, FileName);
        if (File.Exists(own)) Take(own, values);
        var options = Application.Options.ForGame;
        for (int i = 1; i < options.Count; i++)
            if (options[i - 1] == "--settings") Take(options[i], values);
        return values.Deserialize<ClientSettings>(form)!;
    }

    private static void Take(string file, JsonObject values)
    {
        try
        {
            var found = JsonNode.Parse(File.ReadAllText(file), documentOptions: RelaxedJson.Form)?.AsObject() ?? [];
            // A value of the wrong kind shows here, where its file is known.
            found.Deserialize<ClientSettings>(form);
            foreach (var (name, value) in found) values[name] = value?.DeepClone();
        }
        catch (Exception exception) when (exception is JsonException or IOException or UnauthorizedAccessException or InvalidOperationException or ArgumentException)
        {
            Log.Error($"The settings in {file} can't be read and are left out: {exception.Message}");
        }
    }
}
