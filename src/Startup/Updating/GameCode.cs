using System.IO.Compression;
using KX.Manager;

namespace Startup;

/// <summary>Finds the newest code of the game: what came with the program, or a later version that was downloaded.</summary>
/// <remarks>
/// A download replaces <see cref="Downloaded"/> by a <see cref="AtomicFolder"/>. In it lies "files.json", a <see cref="SignedList"/>
/// whose version counts on from "clientVer" in version.json.
/// </remarks>
public static class GameCode
{
    internal const string List = "files.json";

    public static string Downloaded => Path.Combine(Folders.Lasting, "client");

    private static string Waiting => Path.Combine(Folders.Lasting, "patch/client.zip");

    internal static string Packaged => Path.Combine(Folders.Program, "client");

    /// <summary>The version of the code that runs.</summary>
    public static int Running { get; private set; }

    /// <summary>The folder to load the game from. A download counts only when it belongs to this package, is whole, and the publisher's.</summary>
    public static string FindNewest()
    {
        var downloaded = ReadDownloaded();
        Running = downloaded?.Version ?? PkgVersion.ReadPackaged().clientVer;
        return downloaded is null ? Packaged : Downloaded;
    }

    /// <summary>Takes an archive of newer code that somebody else has downloaded. It is unpacked when none of the code runs.</summary>
    public static void TakeAtNextStart(string archive)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Waiting)!);
        File.Move(archive, Waiting, overwrite: true);
    }

    /// <summary>The version that <see cref="FindNewest"/> will find, unless it is damaged.</summary>
    internal static int FindVersion() => FindList()?.Version ?? PkgVersion.ReadPackaged().clientVer;

    /// <summary>The program shares what it has itself. Code that was built for another engine would fail in the middle of play.</summary>
    internal static bool FitsProgram(SignedList list) => list.Files.AsParallel().All(static file =>
        SafePath.Combine(Folders.Program, file.Key) is var own && (!File.Exists(own) || Digest.Matches(own, file.Value.Digest)));

    /// <summary>The list of the downloaded code, if that can run here.</summary>
    private static SignedList? ReadDownloaded()
    {
        try
        {
            var list = FindList();
            if (list is not null) Check(list, Downloaded);
            return list;
        }
        catch (Exception exception)
        {
            // Whatever is wrong with it, the game that came with the program is there.
            Log.Error($"The downloaded code of the game is left out: {exception.Message}");
            return null;
        }
    }

    private static SignedList? FindList()
    {
        if (Edition.Installed.Version == 0) return null;
        new AtomicFolder(Downloaded).Finish();
        if (File.Exists(Waiting)) Unpack();
        string list = Path.Combine(Downloaded, List);
        return File.Exists(list) ? SignedList.Read(list) : null;
    }

    /// <summary>What is wrong with the archive must not cost the code that is there.</summary>
    private static void Unpack()
    {
        try
        {
            var folder = new AtomicFolder(Downloaded);
            folder.Begin();
            ZipFile.ExtractToDirectory(Waiting, folder.Draft);
            var list = SignedList.Read(Path.Combine(folder.Draft, List));
            // It would come again at every start.
            if (!FitsProgram(list)) Edition.Fail();
            Check(list, folder.Draft);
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
