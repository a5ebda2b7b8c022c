using Engine.Graphics;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Downloads the avatar images of other players, one after the other, and caches them on the disk.</summary>
internal sealed class AvatarImages
{
    private const long MaxBytes = 4 << 20;
    private const double Timeout = 10;

    private static readonly Lock indexAccess = new();

    private ResPersonInfo[] last = [];
    private int batches;

    private static string Folder => $"{Folders.Lasting}/Common/HeadPicture";

    private static string Index => $"{Folders.Lasting}/Common/downloadHeadFile.json";

    /// <summary>
    /// Downloads the images that are not cached yet. Then notifies scripts, unless all have failed. Cancels the previous call.
    /// </summary>
    public void Fetch(ResPersonInfo[] pictures)
    {
        int batch = ++batches;
        last = pictures;
        ResPersonInfo[] valid = Array.FindAll(pictures, IsValid);
        Run(() => FetchAll(valid, () => batch != batches));
    }

    /// <summary>Retries the download of the avatar images that are missing from the last batch.</summary>
    public void Continue() => Fetch(last);

    /// <summary>Starts to download one image to a given path. Ignored when the player's id or the address is invalid.</summary>
    public static void Save(ResPersonInfo player, string path)
    {
        if (IsValid(player)) Run(() => Fetch(player, path));
    }

    /// <summary>Loads the cached image of a player. Null when there is none, or when it can't be decoded.</summary>
    public static Texture2D? Load(string player) => SafePath.IsPlainName(player) && FileOf(player) is var file && File.Exists(file) ? Texture2D.Decode(File.ReadAllBytes(file), player) : null;

    /// <summary>Whether the id can be a file name, and the address uses http or https. Both come from other players.</summary>
    private static bool IsValid(ResPersonInfo player) =>
        SafePath.IsPlainName(player.openId) && Uri.TryCreate(player.headUrl, UriKind.Absolute, out var uri) && (uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps);

    private static string FileOf(string player) => SafePath.Combine(Folder, $"{player}.png");

    /// <summary>Runs a download in the background. Its errors are only logged, since no image is essential.</summary>
    /// <param name="fetch">Returns an error message, or null if the download has succeeded.</param>
    private static void Run(Func<Task<string?>> fetch) => Task.Run(async () =>
    {
        string? problem;
        try
        {
            problem = await fetch();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            problem = exception.Message;
        }

        if (problem is not null) GameLog.Log($"TargetResourcesUpdater DownLoadFail:\n{problem}");
    });

    /// <summary>Reads the index of the cache: the address of each player's image. Empty when the file is missing or damaged.</summary>
    private static Dictionary<string, string> ReadIndex()
    {
        try
        {
            return File.Exists(Index) ? UpdateJson.Read<Dictionary<string, string>>(File.ReadAllText(Index)) : [];
        }
        catch (System.Text.Json.JsonException)
        {
            return [];
        }
    }

    private static async Task<string?> Fetch(ResPersonInfo player, string path)
    {
        using var call = WebCall.Get(player.headUrl);
        (call.SaveTo, call.MaxBytes, call.Timeout) = (path, MaxBytes, Timeout);
        return await call.SendAsync();
    }

    private static async Task<string?> FetchAll(ResPersonInfo[] pictures, Func<bool> isReplaced)
    {
        string? problem = null;
        foreach (var player in pictures)
        {
            if (isReplaced()) return null;
            if (IsCached(player)) continue;
            // One failed download must not prevent the others.
            if (await Fetch(player, FileOf(player.openId)) is { } failure) problem = failure;
            else AddToIndex(player);
        }

        if (isReplaced()) return null;
        if (problem is null || Array.Exists(pictures, IsCached)) MainThread.Post(static () => Facade.instance?.SendMessageCommand("SDK_HEAD_PICTURE_SUCCESS"));
        return problem;
    }

    private static bool IsCached(ResPersonInfo player) => ReadIndex().GetValueOrDefault(player.openId) == player.headUrl;

    /// <summary>Adds an image to the index on the disk. Called after each download, since the batch may be interrupted.</summary>
    private static void AddToIndex(ResPersonInfo player)
    {
        // Batches may overlap.
        lock (indexAccess)
        {
            var known = ReadIndex();
            known[player.openId] = player.headUrl;
            UpdateJson.Save(Index, known);
        }
    }
}

/// <summary>The id of a player, and the address of the avatar image.</summary>
[Exposed]
[method: Exposed]
public sealed class ResPersonInfo()
{
    [Exposed] public string openId = "";
    [Exposed] public string headUrl = "";
}
