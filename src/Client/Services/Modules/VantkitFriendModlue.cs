/*
 * Sends pictures, links, invitations and cards to friends through the account kit. Most methods
 * read the channel of the latest login answer, let VantkitFriendReqInfoHelper build a request for
 * it, and hand both to VantkitFriend. The kit's answers come back through two events and end in
 * the log.
 */
using KX.Core;
using KX.Utility;
using Nimbrel.Vantkit;

namespace VantkitVelmora;

/// <summary>Shares content with the player's friends, on the channel of the login.</summary>
public sealed class VantkitFriendModlue : VantkitModuleBase
{
    private const int ShareToAll = 1;

    /// <summary>
    /// Read anew at each use, because every login can replace the answer. It is empty before the
    /// first one, but the modules must already have been created by InitVantkit.
    /// </summary>
    private static string CurrentChannel => VantkitModulManager.Instance.mVantkitLogin.mLoginRet?.Channel ?? "";

    /// <summary>
    /// Also false for the empty channel, so pictures and invitations are dropped before a login.
    /// </summary>
    private static bool IsSocial(string channel) => channel is VantkitChannel.Mirrin or VantkitChannel.Zoffa;

    protected override void RegisterLoginObserver()
    {
        // Both events share one handler, and each needs its counterpart in
        // UnregisterLoginObserver.
        VantkitFriend.FriendRetEvent += OnFriendRetEvent;
        VantkitFriend.QuereyFriendEvent += OnFriendRetEvent;
    }

    protected override void UnregisterLoginObserver()
    {
        VantkitFriend.FriendRetEvent -= OnFriendRetEvent;
        VantkitFriend.QuereyFriendEvent -= OnFriendRetEvent;
    }

    /// <summary>Shares an image with all friends (type 1), or sends it to one (other types). Does nothing on channels without friends.</summary>
    /// <param name="picture">The path of the image file.</param>
    public void ShareOrSendPicture(int type, string userid, string picture, string title, string desc)
    {
        GameLog.Log($"VantkitFriendModlue -type- : {type}");
        GameLog.Log($"VantkitFriendModlue -picture- : {picture}");
        // Read once, so that the checks, the request and the sending all use the same channel.
        string channel = CurrentChannel;
        // Mirrin needs its application on the device, so the player gets a notice instead. Zoffa
        // has no such check here.
        if (channel == VantkitChannel.Mirrin && !DeviceInfo.IsCheckMirrinInstall())
        {
            facade.SendMessageCommand("CsharpSHOW_NOTICE", Texts.MirrinIsMissing);
            return;
        }

        if (!IsSocial(channel)) return;
        var info = VantkitFriendReqInfoHelper.GetSend_Friend_REQ_IMG(channel, "", userid, picture, title, desc);
        // The request is the same either way and carries the user id even when shared; type 1
        // calls Share, while 0 or 2 calls SendMessage.
        if (type == ShareToAll) VantkitFriend.Share(info, channel);
        else VantkitFriend.SendMessage(info, channel);
    }

    /// <summary>
    /// Has no channel check, unlike pictures and invitations: the request goes out on whatever
    /// channel the login has.
    /// </summary>
    public void Send_Friend_REQ_LINK(string userid, string link)
    {
        string channel = CurrentChannel;
        VantkitFriend.SendMessage(VantkitFriendReqInfoHelper.GetSend_Friend_REQ_LINK(channel, userid, link), channel);
    }

    /// <summary>
    /// Silently does nothing on channels other than Mirrin and Zoffa.
    /// </summary>
    public void Send_Friend_REQ_INVITE(string userid, string title, string desc)
    {
        string channel = CurrentChannel;
        if (IsSocial(channel))
            VantkitFriend.SendMessage(VantkitFriendReqInfoHelper.GetSend_Friend_REQ_INVITE(channel, "", userid, title, desc), channel);
    }

    /// <summary>Sends friends a card with an image and a link, if the player has logged in on the Zoffa channel.</summary>
    public void ZoffaArkFriends(string link, string imagePath, string title, string desc)
    {
        if (CurrentChannel == VantkitChannel.Zoffa)
            VantkitFriend.SendMessage(VantkitFriendReqInfoHelper.GetSend_Friend_REQ_ARK(title, desc, link, imagePath), VantkitChannel.Zoffa);
    }

    public void AddFriend(string userId, string title) =>
        VantkitFriend.AddFriend(VantkitFriendReqInfoHelper.GetAdd_Friend(userId, title), CurrentChannel);

    /// <summary>
    /// The caller names the channel here; the login's channel plays no part.
    /// </summary>
    public void QueryFriends(int page, int count, bool isInGame, string channel, string subChannel, string extraJson) =>
        VantkitFriend.QueryFriends(page, count, isInGame, channel, subChannel, extraJson);

    public void SendMessage(VantkitFriendReqInfo info, string channel) => VantkitFriend.SendMessage(info, channel);

    /// <summary>
    /// The answer is masked before logging, and no message goes to the scripts.
    /// </summary>
    private static void OnFriendRetEvent(VantkitBaseRet result) =>
        GameLog.Log($"VantkitFriendModlue --VantkitBaseRet  : {Secrets.MaskFields(result.ToJsonString())}");
}
