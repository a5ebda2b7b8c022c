using System.Text.Json;

namespace Startup;

/// <summary>Finds the newest code of the game: what came with the program, or a later version that was downloaded.</summary>
/// <remarks>
/// A download replaces <see cref="Downloaded"/> by a <see cref="FolderSwap"/>. In it lies "files.json", a <see cref="SignedList"/>
/// whose version counts on from "clientVer" in version.json.
/// </remarks>
public static class GameCode
{
    internal const string List = "files.json";

    public static string Downloaded => Path.Combine(Folders.Lasting, "client");

    internal static string Packaged => Path.Combine(Folders.Program, "client");

    /// <summary>The folder to load the game from. A download counts only when it is newer, whole, the publisher's, and survives its start.</summary>
    public static string FindNewest() => ReadDownloaded() is { } list && TrialRun.Admits("code", $"{list.Version}") ? Downloaded : Packaged;

    /// <summary>The list of the downloaded code, if that can run here.</summary>
    internal static SignedList? ReadDownloaded()
    {
        try
        {
            new FolderSwap(Downloaded).Finish();
            if (!Directory.Exists(Downloaded)) return null;
            var list = SignedList.Read(Path.Combine(Downloaded, List));
            if (list.Version <= PackagedVersion()) return null;
            Check(list);
            return list;
        }
        catch (Exception exception)
        {
            // Whatever is wrong with it, the game that came with the program is there.
            Log.Error($"The downloaded code of the game is left out: {exception.Message}");
            return null;
        }
    }

    /// <summary>The program shares what it has itself. Code that was built for another engine would fail in the middle of play.</summary>
    internal static bool FitsProgram(SignedList list) => list.Files.AsParallel().All(static file =>
        SafePath.Combine(Folders.Program, file.Key) is var own && (!File.Exists(own) || Digest.Matches(own, file.Value.Digest)));

    internal static int PackagedVersion()
    {
        if (!PackagedFiles.TryFind("version.json", out string? file)) return 0;
        using var version = JsonDocument.Parse(File.ReadAllText(file));
        return version.RootElement.TryGetProperty("clientVer", out var number) ? number.GetInt32() : 0;
    }

    private static void Check(SignedList list)
    {
        if (!FitsProgram(list)) throw new IOException("It was made for another program.");
        if (list.Files.AsParallel().FirstOrDefault(static file => !Digest.Matches(SafePath.Combine(Downloaded, file.Key), file.Value.Digest)).Key is { } damaged)
            throw new IOException($"{damaged} is damaged.");

        // Whatever lies beside the listed files could be loaded by them.
        string? stranger = Directory.EnumerateFiles(Downloaded, "*", SearchOption.AllDirectories)
            .Select(static file => Path.GetRelativePath(Downloaded, file))
            .FirstOrDefault(name => !list.Files.ContainsKey(name) && name is not (List or List + PublishedList.SignatureEnding));
        if (stranger is not null) throw new IOException($"{stranger} does not belong to it.");
    }
}
