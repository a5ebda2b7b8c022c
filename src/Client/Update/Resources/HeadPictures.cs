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

    private int batches;

    private static string Folder => $"{Folders.Lasting}/Common/HeadPicture";

    private static string Index => $"{Folders.Lasting}/Common/downloadHeadFile.json";

    /// <summary>Fetches what is not there yet, and then tells the scripts. They hear nothing of a batch that a later one has replaced, or that failed.</summary>
    public async void Fetch(IEnumerable<(string Player, string Address)> pictures)
    {
        int batch = ++batches;
        known = ReadIndex();
        var wanted = pictures.Where(one => IsSound(one.Player, one.Address) && known.GetValueOrDefault(one.Player) != one.Address).ToArray();
        string? problem = await Task.Run(() => FetchAll(wanted, () => batch != batches));
        if (problem is not null) GameLog.Log($"TargetResourcesUpdater DownLoadFail:\n{problem}");
        else if (batch == batches) MainThread.Post(static () => Facade.instance?.SendMessageCommand("SDK_HEAD_PICTURE_SUCCESS"));
    }

    /// <summary>Null when the file holds no picture.</summary>
    public static Texture2D? Load(string player) => Texture2D.Decode(File.ReadAllBytes(FileOf(player)), player);

    /// <summary>Names and addresses come from other players.</summary>
    private static bool IsSound(string player, string address) =>
        SafePath.IsPlainName(player) && Uri.TryCreate(address, UriKind.Absolute, out var uri) && (uri.Scheme == Uri.UriSchemeHttp || uri.Scheme == Uri.UriSchemeHttps);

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

    private async Task<string?> FetchAll((string Player, string Address)[] wanted, Func<bool> isReplaced)
    {
        var index = new Dictionary<string, string>(known);
        string? problem = null;
        foreach (var (player, address) in wanted)
        {
            using var call = WebCall.Get(address);
            (call.SaveTo, call.MostBytes, call.Timeout) = (FileOf(player), MostBytes, Patience);
            problem = await call.SendAsync();
            if (problem is not null || isReplaced()) break;
            index[player] = address;
        }

        if (index.Count > 0 && !isReplaced()) UpdateJson.Save(Index, index);
        return problem;
    }
}
