using Engine.Graphics;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Fetches the pictures of other players, one after the other, and keeps them for later runs.</summary>
internal sealed class HeadPictures
{
    private const long MostBytes = 4 << 20;
    private const double Patience = 10;

    /// <summary>The address that each stored picture came from, by the player.</summary>
    private Dictionary<string, string> known = [];

    private ResPersonInfo[] last = [];
    private int batches;

    private static string Folder => $"{Folders.Lasting}/Common/HeadPicture";

    private static string Index => $"{Folders.Lasting}/Common/downloadHeadFile.json";

    /// <summary>Fetches what is not there yet, and then tells the scripts. They hear nothing of a batch that a later one has replaced, or that failed.</summary>
    public async void Fetch(ResPersonInfo[] pictures)
    {
        int batch = ++batches;
        last = pictures;
        known = ReadIndex();
        var wanted = pictures.Where(one => IsSound(one) && known.GetValueOrDefault(one.openId) != one.headUrl).ToArray();
        string? problem = await Task.Run(() => FetchAll(wanted, () => batch != batches));
        if (problem is not null) GameLog.Log($"TargetResourcesUpdater DownLoadFail:\n{problem}");
        else if (batch == batches) MainThread.Post(static () => Facade.instance?.SendMessageCommand("SDK_HEAD_PICTURE_SUCCESS"));
    }

    /// <summary>Takes the last batch up where it failed.</summary>
    public void Continue() => Fetch(last);

    /// <summary>Fetches one picture to where somebody wants it.</summary>
    public static async void Save(ResPersonInfo player, string path)
    {
        if (IsSound(player) && await Task.Run(() => Fetch(player, path)) is { } problem) GameLog.Log($"TargetResourcesUpdater DownLoadFail:\n{problem}");
    }

    /// <summary>Null when the file holds no picture.</summary>
    public static Texture2D? Load(string player) => Texture2D.Decode(File.ReadAllBytes(FileOf(player)), player);

    /// <summary>Names and addresses come from other players.</summary>
    private static bool IsSound(ResPersonInfo player) =>
        SafePath.IsPlainName(player.openId) && Uri.TryCreate(player.headUrl, UriKind.Absolute, out var uri) && (uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps);

    private static string FileOf(string player) => SafePath.Combine(Folder, $"{player}.png");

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
        (call.SaveTo, call.MostBytes, call.Timeout) = (path, MostBytes, Patience);
        return await call.SendAsync();
    }

    private async Task<string?> FetchAll(ResPersonInfo[] wanted, Func<bool> isReplaced)
    {
        var index = new Dictionary<string, string>(known);
        string? problem = null;
        foreach (var player in wanted)
        {
            problem = await Fetch(player, FileOf(player.openId));
            if (problem is not null || isReplaced()) break;
            index[player.openId] = player.headUrl;
        }

        if (index.Count > 0 && !isReplaced()) UpdateJson.Save(Index, index);
        return problem;
    }
}

/// <summary>A player, and where his picture is.</summary>
[Exposed]
public sealed class ResPersonInfo
{
    [Exposed] public string openId = "";
    [Exposed] public string headUrl = "";
}
