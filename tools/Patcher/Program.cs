/*
 * Runs one of two commands, chosen by the shape of the argument list. Weaving hands a compiled
 * assembly to Weaver with the settings read from a file, while making compares two builds through
 * PatchMaker, signs the result and writes it to a folder. Exit code 0 means success, 1 a refusal
 * or a caught error, and 2 arguments that fit no command.
 */
using System.Security.Cryptography;
using Patcher;

const string usage = """
    Patcher make RELEASED CHANGED KEY [--into DATA]
        Makes a patch of a few kilobytes that turns the released game into the changed one, while it runs.
        RELEASED  the program that players have, like artifacts/bin/Launcher/release; or its Client.dll
        CHANGED   the same, built from changed sources
        KEY       the publisher's private key
        --into    puts the patch into the data folder of a player, to try it; else it goes to game/Remendo, and to
                  all players when that is packed and published

    Patcher weave ASSEMBLY TARGET SETTINGS [FOLDER...]
        Makes the methods of a compiled assembly ready for patches. What it refers to lies in the folders. The build does it.
    """;

try
{
    switch (args)
    {
        case ["weave", var assembly, var target, var settings, .. var folders]:
            Weaver.Weave(assembly, target, WeavingSettings.Read(settings), folders);
            return 0;
        // Must stand before the general "make" case, which would accept the same arguments and
        // write the patch.
        case ["make", _, _, _, "--into", var player] when !File.Exists(Path.Combine(player, "installation")):
            throw new ArgumentException($"The game has not run with the data folder {player} yet. Start the released game once, since its first start would delete the patch.");
        // Anything after KEY other than --into with one value, such as a lone --into, falls
        // through to the usage text.
        case ["make", var released, var changed, var key, .. var rest] when rest is [] or ["--into", _]:
            return Make(FindGame(released), FindGame(changed), key, rest is [_, var data] ? Path.Combine(data, "STAB/remendo") : "game/Remendo");
        default:
            Console.Error.WriteLine(usage);
            return 2;
    }
}
catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentException or BadImageFormatException or CryptographicException)
{
    Console.Error.WriteLine(exception.Message);
    return 1;
}

// A path that isn't an existing file counts as a folder: "release" gives
// "release/client/Client.dll", whose existence isn't checked here.
static string FindGame(string path) => File.Exists(path) ? path : Path.Combine(path, "client/Client.dll");

static int Make(string releasedFile, string changedFile, string keyFile, string folder)
{
    using var key = ECDsa.Create();
    key.ImportFromPem(File.ReadAllText(keyFile));
    // The patch grows in memory, so a refusal or an empty result returns before the output folder
    // is touched.
    var file = new MemoryStream();
    var made = PatchMaker.Make(releasedFile, changedFile, file);
    if (made.Refused.Length > 0)
    {
        Console.Error.WriteLine($"These changes can't be patched, so publish the code:\n{string.Join('\n', made.Refused)}");
        return 1;
    }

    if (made.Methods.Length == 0)
    {
        Console.Error.WriteLine($"There is nothing to patch: {changedFile} has the methods of {releasedFile}. Build the changed game first.");
        return 1;
    }

    // The patch is a single file: the signature of its content is appended.
    file.Write(key.SignData(file.ToArray(), HashAlgorithmName.SHA256));
    string name = Path.GetFileNameWithoutExtension(releasedFile);
    Directory.CreateDirectory(folder);
    File.WriteAllBytes(Path.Combine(folder, $"{name}.patch.bytes"), file.ToArray());
    // Replaces the whole list, so it names just this patch: "Client" for Client.dll, stored as
    // Client.patch.bytes.
    File.WriteAllText(Path.Combine(folder, "Patches.txt"), name);
    foreach (string line in made.Methods.Concat(made.Notes)) Console.WriteLine(line);
    // The size includes the appended signature.
    Console.WriteLine($"{folder} contains a patch of {file.Length / 1024.0:0.0} KB for {made.Methods.Length} methods.");
    return 0;
}
