using System.IO.Compression;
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

    private static string Waiting => Path.Combine(Folders.Lasting, "patch/client.zip");

    internal static string Packaged => Path.Combine(Folders.Program, "client");

    /// <summary>The folder to load the game from. A download counts only when it is newer, whole, the publisher's, and survives its start.</summary>
    public static string FindNewest() => ReadDownloaded() is { } list && TrialRun.Admits("code", $"{list.Version}") ? Downloaded : Packaged;

    /// <summary>Takes an archive of newer code that somebody else has downloaded. It is unpacked when none of the code runs.</summary>
    public static void TakeAtNextStart(string archive)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Waiting)!);
        File.Move(archive, Waiting, overwrite: true);
    }

    /// <summary>The list of the downloaded code, if that can run here.</summary>
    internal static SignedList? ReadDownloaded()
    {
        try
        {
            new FolderSwap(Downloaded).Finish();
            if (File.Exists(Waiting)) Unpack();
            if (!Directory.Exists(Downloaded)) return null;
            var list = SignedList.Read(Path.Combine(Downloaded, List));
            if (list.Version <= PackagedVersion()) return null;
            Check(list, Downloaded);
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

    /// <summary>What is wrong with the archive must not cost the code that is there.</summary>
    private static void Unpack()
    {
        try
        {
            var folder = new FolderSwap(Downloaded);
            folder.Begin();
            ZipFile.ExtractToDirectory(Waiting, folder.Draft);
            Check(SignedList.Read(Path.Combine(folder.Draft, List)), folder.Draft);
            folder.Commit();
        }
        catch (Exception exception) when (exception is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Log.Error($"The code that was brought is left out: {exception.Message}");
        }

        File.Delete(Waiting);
    }

    private static void Check(SignedList list, string folder)
    {
        if (!FitsProgram(list)) throw new IOException("It was made for another program.");
        if (list.Files.AsParallel().FirstOrDefault(file => !Digest.Matches(SafePath.Combine(folder, file.Key), file.Value.Digest)).Key is { } damaged)
            throw new IOException($"{damaged} is damaged.");

        // Whatever lies beside the listed files could be loaded by them.
        string? stranger = Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(folder, file))
            .FirstOrDefault(name => !list.Files.ContainsKey(name) && name is not (List or List + PublishedList.SignatureEnding));
        if (stranger is not null) throw new IOException($"{stranger} does not belong to it.");
    }
}
