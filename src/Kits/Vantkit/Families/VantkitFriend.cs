/*
 * Sends friend operations to the account kit and hands its answers to subscribers. The public
 * methods pass a log text, an adapter name and the arguments to Vantkit.Call and return nothing.
 * Answers enter as JSON through the two internal methods, which give it to Vantkit.Raise with the
 * matching event.
 */
namespace Nimbrel.Vantkit;

/// <summary>Shares content with friends, sends them messages, adds and lists them.</summary>
public static class VantkitFriend
{
    public static event OnVantkitRetEventHandler<VantkitBaseRet>? FriendRetEvent;
    public static event OnVantkitRetEventHandler<VantkitFriendRet>? QuereyFriendEvent;

    /// <summary>
    /// The request travels as the text of info.ToString(), so info must not be null: the call would
    /// throw before Vantkit.Call is reached.
    /// </summary>
    public static void SendMessage(VantkitFriendReqInfo info, string channel) =>
        Vantkit.Call($"SendMessage infoJson={info} channel={channel}", "sendMessageAdapter", [info.ToString(), channel]);

    public static void Share(VantkitFriendReqInfo info, string channel) =>
        Vantkit.Call($"Share infoJson={info} channel={channel}", "shareAdapter", [info.ToString(), channel]);

    public static void AddFriend(VantkitFriendReqInfo info, string channel) =>
        Vantkit.Call($"AddFriend infoJson={info} channel={channel}", "addFriendAdapter", [info.ToString(), channel]);

    /// <param name="extraJson">Passed on to the account kit.</param>
    public static void QueryFriends(int page, int count, bool isInGame, string channel, string subChannel, string extraJson) => Vantkit.Call(
        $"QueryFriends page={page} count={count} isInGame={isInGame} channel={channel} subChannel={subChannel} extraJson={extraJson}",
        "queryFriendsAdapter", [page, count, isInGame, channel, subChannel, extraJson]);

    internal static void OnFriendMessage(string json) => Vantkit.Raise(json, FriendRetEvent);

    /// <summary>
    /// Friend lists need their own event, as VantkitFriendRet adds the list to the base fields.
    /// </summary>
    internal static void OnFriendQueryFriend(string json) => Vantkit.Raise(json, QuereyFriendEvent);
}
