using System.IO.Compression;
using KX.Manager;

namespace Startup;

/// <summary>Finds the code of the game to run: the downloaded version if there is one, otherwise that of the package.</summary>
/// <remarks>
/// <see cref="Downloaded"/> is replaced atomically by an <see cref="AtomicFolder"/>. Its file "files.json" is a <see cref="SignedList"/>,
/// whose version continues the numbering of "clientVer" in version.json.
/// </remarks>
public static class GameCode
{
    internal const string List = "files.json";

    public static string Downloaded => Path.Combine(Folders.Lasting, "client");

    private static string PendingArchive => Path.Combine(Folders.Lasting, "patch/client.zip");

    internal static string Packaged => Path.Combine(Folders.Program, "client");

    /// <summary>The version of the code that <see cref="FindNewest"/> has selected to run.</summary>
    public static int Running { get; private set; }

    /// <summary>Returns the folder with the code to run: the downloaded one if it is complete and valid, otherwise that of the package.</summary>
    public static string FindNewest()
    {
        var downloaded = ReadDownloaded();
        Running = downloaded?.Version ?? PkgVersion.ReadPackaged().clientVer;
        return downloaded is null ? Packaged : Downloaded;
    }

    /// <summary>Moves an archive of newer code to where the next start unpacks it. For the publisher's kit, which has downloaded it.</summary>
    public static void UnpackAtNextStart(string archive)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(PendingArchive)!);
        File.Move(archive, PendingArchive, overwrite: true);
    }

    /// <summary>
    /// Returns the version of the downloaded code, or that of the package if there is none. Doesn't check the files, unlike
    /// <see cref="FindNewest"/>.
    /// </summary>
    internal static int FindVersion() => FindList()?.Version ?? PkgVersion.ReadPackaged().clientVer;

    /// <summary>Whether game code has the same copies of shared files as the program. With others, it could fail during play.</summary>
    internal static bool FitsProgram(SignedList list) => list.Files.AsParallel().All(static file =>
        SafePath.Combine(Folders.Program, file.Key) is var own && (!File.Exists(own) || Digest.Matches(own, file.Value.Digest)));

    /// <summary>Reads the list of the downloaded code and checks all files. Null when there is no such code, or it can't be used.</summary>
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
            // After any error, the packaged code can still be used.
            Log.Error($"The downloaded code of the game can't be used: {exception.Message}");
            return null;
        }
    }

    private static SignedList? FindList()
    {
        if (Edition.Installed.Version == 0) return null;
        new AtomicFolder(Downloaded).Finish();
        if (File.Exists(PendingArchive)) Unpack();
        string list = Path.Combine(Downloaded, List);
        return File.Exists(list) ? SignedList.Read(list) : null;
    }

    /// <summary>Unpacks the archive of newer code and deletes it. If it is damaged, the installed code stays.</summary>
    private static void Unpack()
    {
        try
        {
            var folder = new AtomicFolder(Downloaded);
            folder.Begin();
            ZipFile.ExtractToDirectory(PendingArchive, folder.Draft);
            var list = SignedList.Read(Path.Combine(folder.Draft, List));
            // Without this, the kit would download it again at every start.
            if (!FitsProgram(list)) Edition.MarkFailed();
            Check(list, folder.Draft);
            folder.Commit();
        }
        catch (Exception exception) when (exception is IOException or InvalidDataException or UnauthorizedAccessException)
        {
            Log.Error($"The code from the download kit can't be installed: {exception.Message}");
        }

        File.Delete(PendingArchive);
    }

    private static void Check(SignedList list, string folder)
    {
        if (!FitsProgram(list)) throw new IOException("The code was built for another version of the program.");
        if (list.Files.AsParallel().FirstOrDefault(file => !Digest.Matches(SafePath.Combine(folder, file.Key), file.Value.Digest)).Key is { } damaged)
            throw new IOException($"{damaged} is damaged.");

        // The listed files could load any other file in the folder.
        string? unlisted = Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(folder, file))
            .FirstOrDefault(name => !list.Files.ContainsKey(name) && name is not (List or List + PublishedList.SignatureEnding));
        if (unlisted is not null) throw new IOException($"{unlisted} is not in the list of files.");
    }
}
