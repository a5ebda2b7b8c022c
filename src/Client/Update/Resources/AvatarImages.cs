using Engine.Graphics;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Fetches the pictures of other players, one after the other, and keeps them for later runs.</summary>
internal sealed class AvatarImages
{
    private const long MaxBytes = 4 << 20;
    private const double Timeout = 10;

    private static readonly Lock indexAccess = new();

    private ResPersonInfo[] last = [];
    private int batches;

    private static string Folder => $"{Folders.Lasting}/Common/HeadPicture";

    private static string Index => $"{Folders.Lasting}/Common/downloadHeadFile.json";

    /// <summary>Fetches what is not there yet, and then tells the scripts. They hear nothing of a batch that a later one has replaced, or of which nothing came.</summary>
    public void Fetch(ResPersonInfo[] pictures)
    {
        int batch = ++batches;
        last = pictures;
        ResPersonInfo[] sound = Array.FindAll(pictures, IsSound);
        Run(() => FetchAll(sound, () => batch != batches));
    }

    /// <summary>Takes the last batch up where it failed.</summary>
    public void Continue() => Fetch(last);

    /// <summary>Fetches one picture to where somebody wants it.</summary>
    public static void Save(ResPersonInfo player, string path)
    {
        if (IsSound(player)) Run(() => Fetch(player, path));
    }

    /// <summary>Null when there is none of this player, or none that can be shown.</summary>
    public static Texture2D? Load(string player) => SafePath.IsPlainName(player) && FileOf(player) is var file && File.Exists(file) ? Texture2D.Decode(File.ReadAllBytes(file), player) : null;

    /// <summary>Names and addresses come from other players.</summary>
    private static bool IsSound(ResPersonInfo player) =>
        SafePath.IsPlainName(player.openId) && Uri.TryCreate(player.headUrl, UriKind.Absolute, out var uri) && (uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps);

    private static string FileOf(string player) => SafePath.Combine(Folder, $"{player}.png");

    /// <summary>Works in the background. A picture is never worth more than a line in the log.</summary>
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

    /// <summary>The address that each stored picture came from, by the player.</summary>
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
            if (IsThere(player)) continue;
            // An address that is dead keeps no other picture away.
            if (await Fetch(player, FileOf(player.openId)) is { } failure) problem = failure;
            else Note(player);
        }

        if (isReplaced()) return null;
        if (problem is null || Array.Exists(pictures, IsThere)) MainThread.Post(static () => Facade.instance?.SendMessageCommand("SDK_HEAD_PICTURE_SUCCESS"));
        return problem;
    }

    private static bool IsThere(ResPersonInfo player) => ReadIndex().GetValueOrDefault(player.openId) == player.headUrl;

    /// <summary>Does so at once: the rest of the batch may never come. A later one may do the same meanwhile.</summary>
    private static void Note(ResPersonInfo player)
    {
        lock (indexAccess)
        {
            var known = ReadIndex();
            known[player.openId] = player.headUrl;
            UpdateJson.Save(Index, known);
        }
    }
}

/// <summary>A player, and where his picture is.</summary>
[Exposed]
[method: Exposed]
public sealed class ResPersonInfo()
{
    [Exposed] public string openId = "";
    [Exposed] public string headUrl = "";
}
