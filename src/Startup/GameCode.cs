using System.Text.Json;

namespace Startup;

/// <summary>Finds the newest code of the game: what came with the program, or a later version that was downloaded.</summary>
/// <remarks>
/// A download replaces <see cref="Downloaded"/> by a <see cref="FolderSwap"/>. In it lies "files.json", a <see cref="SignedList"/>
/// whose version counts on from "clientVer" in version.json.
/// </remarks>
public static class GameCode
{
    private const string List = "files.json";

    public static string Downloaded => Path.Combine(Folders.Lasting, "client");

    private static string Packaged => Path.Combine(Folders.Program, "client");

    /// <summary>The folder to load the game from. A download counts only when it is newer, whole and the publisher's.</summary>
    public static string FindNewest()
    {
        try
        {
            new FolderSwap(Downloaded).Finish();
            return Directory.Exists(Downloaded) && IsNewer(Downloaded) ? Downloaded : Packaged;
        }
        catch (Exception exception)
        {
            // Whatever is wrong with it, the game that came with the program is there.
            Log.Error($"The downloaded code of the game is left out: {exception.Message}");
            return Packaged;
        }
    }

    private static bool IsNewer(string folder)
    {
        var list = SignedList.Read(Path.Combine(folder, List));
        if (list.Version <= PackagedVersion()) return false;

        foreach (var (name, file) in list.Files)
            if (!Digest.Matches(SafePath.Combine(folder, name), file.Digest)) throw new IOException($"{name} is damaged.");

        // Whatever lies beside the listed files could be loaded by them.
        string? stranger = Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(folder, file))
            .FirstOrDefault(name => !list.Files.ContainsKey(name) && name is not (List or List + PublishedList.SignatureEnding));
        if (stranger is not null) throw new IOException($"{stranger} does not belong to it.");
        return true;
    }

    private static int PackagedVersion()
    {
        if (!PackagedFiles.TryFind("version.json", out string? file)) return 0;
        using var version = JsonDocument.Parse(File.ReadAllText(file));
        return version.RootElement.TryGetProperty("clientVer", out var number) ? number.GetInt32() : 0;
    }
}
