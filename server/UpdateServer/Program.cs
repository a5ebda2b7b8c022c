/*
 * Runs the update server's command line: the first argument selects a command and the process ends
 * with 0 after success, 1 after an expected failure or 2 after arguments that fit no command. The
 * local functions ReadServing and ReadKind turn trailing options into values, and their null makes
 * a command's pattern fail, so that the usage text appears. Both publish and package go through
 * Publish, which checks its input, takes the folder's lock and leaves the work to Publisher. A
 * package is built only afterwards, because it carries the public key and the history id that
 * Publish returns.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text.Json;
using UpdateServer;

const string usage = """
    UpdateServer serve FOLDER [PORT] [--per-address N]
        Serves the files of a folder over HTTP. The default port is 8070.
        --per-address  the maximum of connections from one address, by default 2000. Each further one closes the oldest.
                       127.0.0.1 has no limit, for a reverse proxy on this machine

    UpdateServer publish GAME PROGRAM FOLDER KEY ADDRESS [--ask | --force] [--extra | --ahead]
        Publishes the changes since the last time to the folder, signed: scripts, resources, and the game's own code.
        The first time, it only records the content of the package.
        GAME     the packed game, like artifacts/game
        PROGRAM  the built program, like artifacts/bin/Launcher/release
        KEY      the publisher's private key. If it doesn't exist, a key pair is created. The public key next to it,
                 publisher.pem, belongs among the files of the game
        ADDRESS  the URL of the folder for players. Everything is downloaded from there once, as a test
        --ask    players may decline the resources; --force: they may not
        --extra  new resources are downloaded during play; --ahead: they are downloaded now, and used as soon as you
                 publish without this option

    UpdateServer package GAME PROGRAM FOLDER KEY ADDRESS SERVER [--small]
        Publishes as above, and copies the game for players next to the program. "./package" does the rest.
        SERVER   the client_settings.json that the game server has written
        --small  leaves out what is downloaded during play, as listed in packages.json

    UpdateServer shrink GAME FOLDER
        Creates the small package of a packed game, without what is downloaded during play, as listed in packages.json.
    """;

try
{
    switch (args)
    {
        case ["serve", var folder, .. var rest] when ReadServing(rest) is { } serving:
            using (var server = new FileServer(folder, serving.Port, serving.MostFromAddress))
            {
                try
                {
                    Console.WriteLine($"Serving {Path.GetFullPath(folder)} at {server.Address}");
                }
                catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
                {
                    // The output is closed, or it is a file on a full disk. The server doesn't need it.
                }

                // Keeps the using block open, since leaving it would dispose the server. The wait
                // has no end, so the command runs until the process is stopped.
                await Task.Delay(Timeout.Infinite);
            }

            return 0;
        case ["publish", var game, var program, var folder, var keyFile, var address, .. var options] when ReadKind(options) is { } kind:
            await Publish(game, program, folder, keyFile, address, kind);
            return 0;
        case ["package", var game, var program, var folder, var keyFile, var address, var server, .. var rest] when rest is [] or ["--small"]:
            // Comes before Publish, so that an address that is refused leaves the update folder
            // unchanged.
            GamePackage.CheckServerAddress(address, server);
            var (key, history) = await Publish(game, program, folder, keyFile, address, new PatchKind(PatchTime.Login, PatchPrompt.Silent), isPackage: true);
            GamePackage.Make(game, Path.Combine(program, "game"), isSmall: rest.Length > 0, history);
            // Has to follow Make, which copies the game's own client_settings.json. WriteAddresses
            // merges the server's values into that copy, and in the reverse order the copy would
            // overwrite them.
            GamePackage.WriteAddresses(Path.Combine(program, "game"), key, address, server);
            return 0;
        case ["shrink", var game, var folder]:
            // Make doesn't look at dependencies itself. The package command needs no such line
            // here, because Publish makes the same check.
            PackagePlan.Read(game).Check(game);
            GamePackage.Make(game, folder, isSmall: true);
            return 0;
        default:
            Console.Error.WriteLine(usage);
            return 2;
    }
}
catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentException or FormatException
    or JsonException or InvalidDataException or CryptographicException)
{
    // Only the message is shown for the listed exception types. Others aren't caught here and end
    // the process with their stack trace.
    Console.Error.WriteLine(exception.Message);
    return 1;
}

// Checks the arguments and publishes an edition. Returns the public key in PEM format, and the id of the site's history of editions.
static async Task<(string Key, string History)> Publish(string game, string program, string folder, string keyFile, string address, PatchKind kind, bool isPackage = false)
{
    if (!File.Exists(Path.Combine(game, PublishedScripts.Archive))) throw new ArgumentException($"Nothing was published. {game} is not a packed game; \"./play\" creates one in artifacts/game.");
    if (!Directory.Exists(Path.Combine(program, "client"))) throw new ArgumentException($"Nothing was published. {program} is not a built program; \"./play\" creates one in artifacts/bin/Launcher/release.");
    // Has to precede PublisherKey.Load, which creates a missing key pair: a new key for a folder
    // in use would sign updates that its clients reject.
    if (!File.Exists(keyFile) && Site.IsInUse(folder)) throw new ArgumentException($"Nothing was published. {keyFile} doesn't exist, and clients only accept updates that are signed with the same key as {folder}.");
    if (!Uri.TryCreate(address, UriKind.Absolute, out var place) || place.Scheme is not ("http" or "https")) throw new ArgumentException($"Nothing was published. {address} is not a valid address: it has to begin with http:// or https://.");
    PackagePlan.Read(game).Check(game);
    using var key = PublisherKey.Load(keyFile);
    string keyFolder = Path.GetDirectoryName(Path.GetFullPath(keyFile))!, gameKeyFile = Path.Combine(game, PublisherKey.PublicFile), publicKey = key.ExportSubjectPublicKeyInfoPem();
    // Both texts are trimmed, so that a line break at the end of the key file doesn't count as
    // another key.
    if (File.Exists(gameKeyFile) && File.ReadAllText(gameKeyFile).Trim() != publicKey.Trim()) throw new ArgumentException($"Nothing was published. Clients would reject it: {gameKeyFile} belongs to another key than {keyFile}.");
    Folders.Packaged = keyFolder;
    // Held until the method returns, and so also while the edition and the package are recorded.
    using var publishingLock = Site.Lock(folder);
    var site = new Site(folder, key, game, address);
    var editionRecord = new PublishedEditionRecord(keyFolder, site);
    editionRecord.Check(isPackage);
    await editionRecord.CheckPackages();
    var publisher = new Publisher(game, program, site);
    try
    {
        foreach (string line in await publisher.Publish(kind)) Console.WriteLine(line);
    }
    finally
    {
        // The edition may have been published even if a later step failed.
        editionRecord.RecordEdition();
    }

    // Reached only if publishing succeeded: an exception above still runs the finally block, but
    // then leaves the method.
    if (isPackage) editionRecord.AddPackage(publisher.PackageAddresses);
    Console.WriteLine($"Players download {publisher.ChangedFiles.Values.Sum(static file => file.Size) / 1024.0:0.0} KB.");
    return (publicKey, site.History!);
}

// Peels the option off the end and reads what precedes it by calling itself: "8080 --per-address
// 50" first gives (8080, null), then (8080, 50). If the option is repeated, the last number
// counts. A port above 65535, a maximum of 0 or an unknown word gives null, and thereby the usage
// text.
static (int Port, int? MostFromAddress)? ReadServing(string[] rest) => rest switch
{
    [] => (8070, null),
    [.. var port, "--per-address", var text] when ReadServing(port) is { } serving && int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out int most) && most > 0 => (serving.Port, most),
    [var text] when ushort.TryParse(text, out ushort port) => (port, null),
    _ => null,
};

// Starts from a silent patch before the login, and lets each option replace one half: "--ask
// --extra" gives Play with Ask. Of two options for the same half the later one counts, so "--ask
// --force" gives Force.
static PatchKind? ReadKind(string[] options)
{
    var kind = new PatchKind(PatchTime.Login, PatchPrompt.Silent);
    foreach (string option in options)
    {
        switch (option)
        {
            case "--ask": kind = kind with { Asking = PatchPrompt.Ask }; break;
            case "--force": kind = kind with { Asking = PatchPrompt.Force }; break;
            case "--extra": kind = kind with { Time = PatchTime.Play }; break;
            // The patch is listed with the number 3 until PublishedBundles.Release changes it to
            // 1, the number of Login.
            case "--ahead": kind = kind with { Time = PatchTime.Release }; break;
            default: return null;
        }
    }

    return kind;
}
