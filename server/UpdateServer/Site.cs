using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using KX.Manager;
using Startup;

namespace UpdateServer;

/// <summary>The folder that players get their updates from, for one build of the game.</summary>
public sealed class Site
{
    private const string ComingSignature = PublishedList.SignatureEnding + ".next";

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
        Package = LenientJson.Read<PkgVersion>(File.ReadAllText(Path.Combine(game, "version.json")));
        configuration = PathOf(HasChannel ? UpdateAddresses.Configuration("", Channel, UpdateAddresses.UsualKind) : UpdateAddresses.Configuration(""), "");
        Settings = File.Exists(configuration) ? ReadSettings(configuration) : [];
        Addresses = new UpdateAddresses(address.EndsWith('/') ? address : $"{address}/", UpdateAddresses.UsualKind, Package.buildVer);
    }

    public PkgVersion Package { get; }

    /// <summary>What clients are told before all else.</summary>
    public JsonObject Settings { get; }

    public UpdateAddresses Addresses { get; }

    private bool HasChannel => !string.IsNullOrEmpty(Package.buildJob);

    private string Channel => $"android{Package.flag}";

    /// <summary>Keeps all others from publishing there until the result is disposed: an edition would get a part of each.</summary>
    public static IDisposable Lock(string folder)
    {
        Directory.CreateDirectory(folder);
        try
        {
            return new FileStream(Path.Combine(folder, ".publishing"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException exception) when (FileProblem.IsBusy(exception))
        {
            throw new IOException($"Nothing was published. Somebody else publishes to {folder} right now.", exception);
        }
    }

    /// <summary>Reads what people write by hand.</summary>
    public static JsonObject ReadSettings(string file) =>
        JsonNode.Parse(File.ReadAllText(file), documentOptions: asWritten) as JsonObject ?? throw new JsonException($"{file} holds no settings.");

    /// <summary>The file that answers an address.</summary>
    public string PathOf(string address) => PathOf(address, Addresses.Root);

    /// <summary>Whoever asks meanwhile gets the old file or the new one.</summary>
    public void Write(string file, byte[] content) => SafeFile.Write(file, content);

    /// <summary>A list and its signature can't come at once. Where this is cut off between them, <see cref="Find"/> goes on.</summary>
    public void WriteSigned(string address, byte[] content)
    {
        string file = PathOf(address);
        Write(file + ComingSignature, key.SignData(content, HashAlgorithmName.SHA256));
        Write(file, content);
        File.Move(file + ComingSignature, file + PublishedList.SignatureEnding, overwrite: true);
    }

    /// <summary>The list that clients get from an address now, or null.</summary>
    public SignedList? Find(string address)
    {
        string file = PathOf(address);
        if (!File.Exists(file)) return null;
        if (IsSigned(file + ComingSignature)) File.Move(file + ComingSignature, file + PublishedList.SignatureEnding, overwrite: true);
        try
        {
            return SignedList.Read(file);
        }
        catch (IOException exception)
        {
            throw new IOException($"Nothing was published. {file} is damaged, or players know you by another key than this one.", exception);
        }

        bool IsSigned(string signature) => File.Exists(signature) && key.VerifyData(File.ReadAllBytes(file), File.ReadAllBytes(signature), HashAlgorithmName.SHA256);
    }

    /// <summary>Throws an <see cref="IOException"/> when clients don't reach the folder at its address. That must be known before they are told of anything.</summary>
    public async Task CheckAddress()
    {
        string name = $"reached-{Guid.NewGuid():N}.txt", file = Path.Combine(folder, name);
        Write(file, Encoding.UTF8.GetBytes(name));
        try
        {
            using var call = WebCall.Get(Addresses.Root + name);
            call.Timeout = 5;
            if (await call.SendAsync() is not null || call.Text != name) throw new IOException($"Nothing was published: players don't reach {folder} at {Addresses.Root}.");
        }
        finally
        {
            File.Delete(file);
        }
    }

    /// <summary>Throws an <see cref="IOException"/> when the disk would be full halfway: whoever is behind then finds lists of no edition, and can't start.</summary>
    public void RequireRoom(long size)
    {
        const long spare = 1 << 20;
        long room = new DriveInfo(Path.GetFullPath(folder)).AvailableFreeSpace;
        if (room < size + spare) throw new IOException($"Nothing was published. It takes {(size + spare) / 1e6:0.0} MB, and {folder} has room for {room / 1e6:0.0} MB.");
    }

    /// <summary>To be called last, since from here on clients ask for the rest. What else the publisher wrote there stays.</summary>
    public void Announce()
    {
        (Settings["enableUpdater"], Settings["androidMainUrl"]) = (true, Addresses.Root);
        if (HasChannel) Write(PathOf(UpdateAddresses.ConfigurationFolder("", Channel), ""), JsonSerializer.SerializeToUtf8Bytes(new { default_folder = UpdateAddresses.UsualKind }));
        Write(configuration, JsonSerializer.SerializeToUtf8Bytes(Settings, readable));
    }

    private string PathOf(string address, string root) => Path.Combine(folder, UpdateAddresses.FileOf(address, root));
}
