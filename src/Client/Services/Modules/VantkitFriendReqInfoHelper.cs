/*
 * Builds request objects for VantkitFriendModlue without sending anything. Each method fills in
 * the fields its kind of request needs, and what goes into ExtraJson depends on the channel.
 * Addresses, card ids and the regional channel are read from the current ClientSettings at each
 * call.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using KX.Const;
using KX.Core;
using Nimbrel.Vantkit;

namespace KX.Utility;

/// <summary>Creates the requests with which the player shares content and invites friends.</summary>
public static class VantkitFriendReqInfoHelper
{
    /// <summary>Options for JSON that contains Chinese text as it is, without escape sequences.</summary>
    private static readonly JsonSerializerOptions plain = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>
    /// Takes no sub-channel, so on the regional channel the extra JSON holds an empty one.
    /// </summary>
    public static VantkitFriendReqInfo GetSend_Friend_REQ_LINK(string channel, string userid, string link) =>
        new() { Type = (int)FriendReqType.Friend_REQ_LINK, Title = Texts.SharedLink, Link = link, User = userid, ExtraJson = ExtraOf(channel, "") };

    /// <summary>
    /// On channels other than the regional one, the sub-channel is not used and ExtraJson stays
    /// null.
    /// </summary>
    public static VantkitFriendReqInfo GetSend_Friend_REQ_IMG(string channel, string subChannel, string userid, string picture, string title, string desc) =>
        new() { Type = (int)FriendReqType.Friend_REQ_IMG, Title = title, Desc = desc, User = userid, ImagePath = picture, ExtraJson = ExtraOf(channel, subChannel) };

    /// <summary>
    /// Link and extra data are chosen separately. Mirrin gets no link but {"game_data":"Vantkit"};
    /// Zoffa gets the link from the settings, and extra data only if it is also the regional
    /// channel.
    /// </summary>
    public static VantkitFriendReqInfo GetSend_Friend_REQ_INVITE(string channel, string subChannel, string userid, string title, string desc) =>
        new()
        {
            Type = (int)FriendReqType.Friend_REQ_INVITE,
            Title = title,
            Desc = desc,
            User = userid,
            Link = channel == VantkitChannel.Zoffa ? ClientSettings.Current.ZoffaInvitation : null,
            ExtraJson = channel == VantkitChannel.Mirrin ? Write(new JsonObject { ["game_data"] = "Vantkit" }) : ExtraOf(channel, subChannel),
        };

    /// <summary>
    /// Describes the card twice: as plain request fields, and as a JSON template in ExtraJson. The
    /// caller's link and image go only into the fields, while the template takes its picture and
    /// button link from the settings. The title serves as both prompt and button text.
    /// </summary>
    public static VantkitFriendReqInfo GetSend_Friend_REQ_ARK(string title, string desc, string link, string image)
    {
        // Held in a local, so that all values of one card come from the same settings object.
        var settings = ClientSettings.Current;
        var card = new JsonObject
        {
            ["app"] = settings.ZoffaCardTemplate,
            ["view"] = "noDataView",
            ["desc"] = desc,
            ["prompt"] = title,
            ["ver"] = "0.0.0.1",
            ["config"] = new JsonObject { ["type"] = "normal" },
            ["meta"] = new JsonObject
            {
                ["shareData"] = new JsonObject
                {
                    ["appid"] = settings.ZoffaCardApplication,
                    ["type"] = "image",
                    ["url"] = settings.ZoffaCardPicture,
                    ["width"] = 601,
                    ["height"] = 330,
                    ["buttons"] = new JsonArray(new JsonObject { ["text"] = title, ["url"] = settings.ZoffaCardLink }),
                },
            },
        };
        return new() { Type = (int)FriendReqType.Friend_REQ_ARK, Title = title, Desc = desc, Link = link, ImagePath = image, ExtraJson = Write(card) };
    }

    /// <summary>
    /// Leaves Type at its default, as the request goes to AddFriend and not to SendMessage.
    /// </summary>
    public static VantkitFriendReqInfo GetAdd_Friend(string userId, string title) => new() { User = userId, Title = title };

    /// <summary>
    /// Returns the JSON that names the origin of shared content, for <see cref="ClientSettings.RegionalChannel"/>. Other channels need none: null.
    /// </summary>
    private static string? ExtraOf(string channel, string subChannel) =>
        channel.Length > 0 && channel == ClientSettings.Current.RegionalChannel
            ? Write(new JsonObject { ["mediaTagName"] = "Vantkit", ["caption"] = "Vantkit", ["subChannel"] = subChannel })
            : null;

    private static string Write(JsonObject json) => json.ToJsonString(plain);
}
