using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using KX.Manager;
using Startup;

namespace UpdateServer;

/// <summary>The files that an update server publishes for one build of the game.</summary>
public sealed class Site
{
    private static readonly JsonDocumentOptions asWritten = RelaxedJson.Form with { AllowDuplicateProperties = false };
    private static readonly JsonSerializerOptions readable = new() { WriteIndented = true };

    private readonly string folder;
    private readonly ECDsa key;
    private readonly string configuration;
    private readonly AtomicFolder swap;

    /// <summary>Opens the published files of one build of the game, and completes an interrupted commit.</summary>
    /// <param name="folder">The folder of the update server, with the files of all builds.</param>
    /// <param name="key">The publisher's private key.</param>
    /// <param name="game">The folder of the packed game. Its "version.json" names the build.</param>
    /// <param name="address">The URL of the folder for clients.</param>
    public Site(string folder, ECDsa key, string game, string address)
    {
        (this.folder, this.key) = (folder, key);
        Package = ParseFile(Path.Combine(game, "version.json"), LenientJson.Read<PkgVersion>);
        if (!SafePath.IsPlainName(Package.buildVer ?? "")) throw new ArgumentException("Nothing was published. The package needs a buildVer in its version.json, such as \"1\".");
        configuration = PathOf(HasChannel ? UpdateAddresses.Configuration("", Channel, UpdateAddresses.UsualKind) : UpdateAddresses.Configuration(""), "");
        Settings = File.Exists(configuration) ? ReadSettings(configuration) : [];
        Addresses = new UpdateAddresses(address.EndsWith('/') ? address : $"{address}/", UpdateAddresses.UsualKind, Package.buildVer);
        swap = new AtomicFolder(Path.GetDirectoryName(PathOf(Addresses.Edition))!);
        swap.Finish();
    }

    public PkgVersion Package { get; }

    /// <summary>The update configuration, which clients download first. <see cref="SaveSettings"/> saves changes.</summary>
    public JsonObject Settings { get; }

    /// <summary>
    /// The addresses of this build's edition; from <see cref="BeginDraft"/> to <see cref="DiscardDraft"/> those of its draft, which clients don't
    /// know.
    /// </summary>
    public UpdateAddresses Addresses { get; private set; }

    /// <summary>The id of this build's history of editions; see <see cref="Edition.HistoryOf"/>. Null before the first edition.</summary>
    public string? History => HistoryOf(Addresses);

    private bool HasChannel => !string.IsNullOrEmpty(Package.buildJob);

    private string Channel => $"android{Package.flag}";

    /// <summary>Whether anything has been published to a folder.</summary>
    public static bool IsInUse(string folder) => Directory.Exists(Path.Combine(folder, UpdateAddresses.UsualKind));

    /// <summary>
    /// Locks a folder for publishing until the result is disposed: two publishers at once would mix their files in one edition. Throws an
    /// <see cref="IOException"/> if another process has the lock.
    /// </summary>
    public static IDisposable Lock(string folder)
    {
        Directory.CreateDirectory(folder);
        try
        {
            return new FileStream(Path.Combine(folder, ".publishing"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException exception) when (FileProblem.IsBusy(exception))
        {
            throw new IOException($"Nothing was published. Another process is publishing to {folder}.", exception);
        }
    }

    /// <summary>Whether an address is only valid on this machine, like "localhost:7350".</summary>
    public static bool IsOnlyHere(string address) => Uri.TryCreate(address.Contains("://", StringComparison.Ordinal) ? address : $"tcp://{address.Trim()}", UriKind.Absolute, out var uri) && (uri.IsLoopback || uri.Host is "0.0.0.0" or "[::]");

    /// <summary>Reads a handwritten JSON object. Comments and trailing commas are allowed.</summary>
    public static JsonObject ReadSettings(string file) => ParseFile(file, static text => JsonNode.Parse(text, documentOptions: asWritten) as JsonObject ?? throw new JsonException("It is not a JSON object."));

    /// <summary>
    /// Reads a handwritten JSON file with the given parser, and adds the name of the file to the message of a <see cref="JsonException"/>.
    /// </summary>
    public static T ParseFile<T>(string file, Func<string, T> read)
    {
        try
        {
            return read(File.ReadAllText(file));
        }
        catch (JsonException exception)
        {
            throw new JsonException($"{file} can't be read: {exception.Message}", exception);
        }
    }

    /// <summary>Returns the path of the file that clients download from an address.</summary>
    public string PathOf(string address) => PathOf(address, Addresses.Root);

    /// <summary>Writes a file atomically: a client that downloads it meanwhile gets either the old or the new content.</summary>
    public void Write(string file, byte[] content) => SafeFile.Write(file, content);

    /// <summary>Writes the update list for an address, and its signature. Only for drafts: replacing two files is not atomic.</summary>
    public void WriteSigned(string address, byte[] content)
    {
        string file = PathOf(address);
        Write(file + PublishedList.SignatureEnding, key.SignData(content, HashAlgorithmName.SHA256));
        Write(file, content);
    }

    /// <summary>
    /// Returns the signed list at an address, which may be that of a draft, or null if there is none. Throws an <see cref="IOException"/> if its
    /// signature is invalid.
    /// </summary>
    public SignedList? Find(string address)
    {
        string file = PathOf(address);
        if (!File.Exists(file)) return null;
        try
        {
            return SignedList.Read(file);
        }
        catch (IOException exception)
        {
            throw new IOException($"Nothing was published. {file} is damaged, or signed with another key than this one.", exception);
        }
    }

    /// <summary>Returns the build whose edition history has this id, or null.</summary>
    public string? FindBuild(string history)
    {
        string kind = PathOf($"{Addresses.Root}{UpdateAddresses.UsualKind}");
        return Directory.Exists(kind) ? Directory.GetDirectories(kind).Select(Path.GetFileName).FirstOrDefault(build => HistoryOf(Addresses with { Build = build }) == history) : null;
    }

    /// <summary>
    /// Throws an <see cref="IOException"/> if clients can't reach the update server's folder at an address. Call this before publishing the
    /// address.
    /// </summary>
    /// <param name="root">The address to check.</param>
    /// <param name="source">The file that contains the address, for the error message; null for a command-line argument.</param>
    public async Task CheckAddress(string root, string? source = null)
    {
        string given = source is null ? "" : $", as entered in {source}";
        // The test below would pass on this machine.
        if (IsOnlyHere(root) && !IsOnlyHere(Addresses.Root)) throw new IOException($"Nothing was published: only this machine reaches {root}{given}.");
        if (!await IsReachedAt(root)) throw new IOException($"Nothing was published: players don't reach {folder} at {root}{given}.");
    }

    /// <summary>Whether the update server's folder can be reached at an address. Tested by downloading a temporary file.</summary>
    public async Task<bool> IsReachedAt(string root)
    {
        string name = "reached.txt", token = $"{Guid.NewGuid():N}", file = Path.Combine(folder, name);
        // Written directly instead of atomically: no other program reads it, and an interrupted atomic write would leave another file behind.
        await File.WriteAllTextAsync(file, token);
        try
        {
            using var call = WebCall.Get($"{root.TrimEnd('/')}/{name}?v={token}");
            call.Timeout = 15;
            return await call.SendAsync() is null && call.Text == token;
        }
        finally
        {
            File.Delete(file);
        }
    }

    /// <summary>Begins a draft of the next edition, with all files of the last one. <see cref="Addresses"/> then refers to the draft.</summary>
    public void BeginDraft()
    {
        swap.BeginWithCurrent();
        Addresses = Addresses with { Build = Path.GetFileName(swap.Draft) };
    }

    /// <summary>Replaces the last edition by the draft, in one step.</summary>
    public void Commit() => swap.Commit();

    /// <summary>Ends the draft, and deletes its files unless they were committed.</summary>
    public void DiscardDraft()
    {
        swap.Cancel();
        Addresses = Addresses with { Build = Package.buildVer };
    }

    /// <summary>Saves the clients' configuration, with the address of the updates. Settings that the publisher has added remain.</summary>
    public void SaveSettings()
    {
        (Settings["enableUpdater"], Settings["androidMainUrl"]) = (true, Addresses.Root);
        if (HasChannel) Write(PathOf(UpdateAddresses.ConfigurationFolder("", Channel), ""), JsonSerializer.SerializeToUtf8Bytes(new { default_folder = UpdateAddresses.UsualKind }));
        Write(configuration, JsonSerializer.SerializeToUtf8Bytes(Settings, readable));
    }

    private string? HistoryOf(UpdateAddresses addresses) => Find(addresses.Edition) is { } edition && Edition.HistoryOf(edition) is { Length: > 0 } id ? id : null;

    private string PathOf(string address, string root) => Path.Combine(folder, UpdateAddresses.FileOf(address, root));
}
