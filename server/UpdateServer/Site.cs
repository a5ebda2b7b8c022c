using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;
using Startup;

namespace UpdateServer;

/// <summary>The folder that players get their updates from, for one build of the game.</summary>
public sealed class Site
{
    /// <summary>Clients ask for this folder unless their settings name another.</summary>
    private const string Kind = "STAB";

    private static readonly JsonDocumentOptions asWritten = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };
    private static readonly JsonSerializerOptions readable = new() { WriteIndented = true };

    private readonly string folder;
    private readonly ECDsa key;
    private readonly string configuration;

    /// <param name="folder">What the server gives out.</param>
    /// <param name="key">The publisher's private key.</param>
    /// <param name="game">The folder of the packed game, whose "version.json" says which build it is.</param>
    /// <param name="address">Where clients reach the folder.</param>
    public Site(string folder, ECDsa key, string game, string address)
    {
        (this.folder, this.key) = (folder, key);
        var version = ReadSettings(Path.Combine(game, "version.json"));
        string channel = $"android{version["flag"]}";
        bool hasChannel = Text(version, "buildJob").Length > 0;
        configuration = PathOf(hasChannel ? UpdateAddresses.Configuration("", channel, Kind) : UpdateAddresses.Configuration(""), "");
        if (hasChannel) Write(PathOf(UpdateAddresses.ConfigurationFolder("", channel), ""), JsonSerializer.SerializeToUtf8Bytes(new { default_folder = Kind }));

        Settings = File.Exists(configuration) ? ReadSettings(configuration) : [];
        // Clients look there when it is set, and else for their own build.
        string build = Text(Settings, "appVersion") is { Length: > 0 } announced ? announced : Text(version, "buildVer");
        Addresses = new UpdateAddresses(address.EndsWith('/') ? address : $"{address}/", Kind, build);
    }

    /// <summary>What clients are told before all else.</summary>
    public JsonObject Settings { get; }

    public UpdateAddresses Addresses { get; }

    /// <summary>Reads what people write by hand.</summary>
    public static JsonObject ReadSettings(string file) =>
        JsonNode.Parse(File.ReadAllText(file), documentOptions: asWritten) as JsonObject ?? throw new JsonException($"{file} holds no settings.");

    /// <summary>The file that answers an address.</summary>
    public string PathOf(string address) => PathOf(address, Addresses.Root);

    /// <summary>Whoever asks meanwhile gets the old file or the new one.</summary>
    public void Write(string file, byte[] content) => SafeFile.Write(file, content);

    public void WriteSigned(string address, byte[] content)
    {
        Write(PathOf(address) + PublishedList.SignatureEnding, key.SignData(content, HashAlgorithmName.SHA256));
        Write(PathOf(address), content);
    }

    /// <summary>The list that clients get from an address now, or null.</summary>
    public SignedList? Find(string address) => File.Exists(PathOf(address)) ? SignedList.Read(PathOf(address)) : null;

    /// <summary>To be called last, since from here on clients ask for the rest. What else the publisher wrote there stays.</summary>
    public void Announce()
    {
        (Settings["enableUpdater"], Settings["androidMainUrl"]) = (true, Addresses.Root);
        Write(configuration, JsonSerializer.SerializeToUtf8Bytes(Settings, readable));
    }

    private static string Text(JsonObject settings, string name) => settings[name]?.ToString() ?? "";

    private string PathOf(string address, string root) => Path.Combine(folder, UpdateAddresses.FileOf(address, root));
}
