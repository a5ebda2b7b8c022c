using System.Text.Json.Nodes;
using com.quorlane.tempra;
using KX.Const;
using KX.Core;
using KX.Utility;
using Nimbrel;
using VantkitVelmora;

namespace KX.Manager;

// The scripts' interface to the publisher's services. Results arrive as messages, such as "SDK_LOGIN_SUCCESS".
public partial class GameManager
{
    private const string LastPlayer = "Auto";

    private static VantkitModulManager Services => VantkitModulManager.Instance;

    private static void StartServices()
    {
        var settings = ClientSettings.Current;
        var started = INimbrel.Instance.Initialize(new InitializeInfo
        {
            PluginName = NimbrelCommon.PluginName,
            GameId = settings.CloudGameId,
            GameKey = settings.CloudGameKey,
        });
        if (!started.IsSuccess) GameLog.LogError($"The cloud kit does not start: {started}");
        Tx.Instance.Initialize();
        Services.InitVantkit(ClientBuild.IsForDevelopers);
        Tempra.Init();
    }

    private static void UpdateServices()
    {
        if (!Services.isFinish) return;
        Services.mVantkitLogin.UpdateMethod();
        if (PlayerAccount.Current.Channel < 1) return;
        Services.mVantkitModuleDir.UpdateMethod();
        Services.nimbrelQueueService.QueueUpdate();
    }

    // ---- Login and logout ------------------------------------------------------------------------------------

    /// <summary>Logs in through a channel such as "Guest", or with "Auto" as the last player.</summary>
    /// <param name="userName">The user name, for channels that don't ask the player for it.</param>
    [Exposed]
    public void OnLoginByPlatform(string channel, string userName = "")
    {
        if (channel == LastPlayer)
        {
            if (RemendoManager.isDllUpdate) StartRoutine(RemendoManager.RemendoRestart());
            Services.mVantkitLogin.AutoLogin();
            return;
        }

        Services.mVantkitNotice.LoadNotices(channel);
        string extraJson = userName.Length > 0 ? new JsonObject { ["user_name"] = userName }.ToJsonString() : "";
        Services.mVantkitLogin.Login(channel, "", "", extraJson);
    }

    [Exposed] public void OnLogoutByPlatform() => Services.mVantkitLogin.Logout();

    /// <summary>Joins the login queue of a full server.</summary>
    /// <param name="zoneId">The id of the server.</param>
    /// <param name="queflag">A value for the publisher's queue service; may be empty.</param>
    [Exposed] public void JoinQueueServer(string zoneId, string queflag) => Services.nimbrelQueueService.JoinQueueServer(zoneId, queflag);

    [Exposed] public void ExitQueueServer() => Services.nimbrelQueueService.ExitQueueServer();

    // ---- Sharing, reports, web pages -------------------------------------------------------------------------

    [Exposed]
    public void ShareOrSendPicture(int type, string userid, string picture, string title, string desc) =>
        Services.mVantkitFriend.ShareOrSendPicture(type, userid, picture, title, desc);

    [Exposed] public void Send_Friend_REQ_LINK(string userid, string link) => Services.mVantkitFriend.Send_Friend_REQ_LINK(userid, link);

    [Exposed]
    public void Send_Friend_REQ_INVITE(string userid, string title, string desc) =>
        Services.mVantkitFriend.Send_Friend_REQ_INVITE(userid, title, desc);

    [Exposed]
    public void ZoffaArkFriends(string link, string imagePath, string title, string desc) =>
        Services.mVantkitFriend.ZoffaArkFriends(link, imagePath, title, desc);

    [Exposed]
    public void ReportEvent(string eventName, Dictionary<string, string> paramsDic, string spChannels, bool isRealTime) =>
        Services.mVantkitReport.ReportEvent(eventName, paramsDic, spChannels, isRealTime);

    [Exposed]
    public void OpenUrl(string url, int screenType, bool isFullScreen, bool isUseURLEncode, string extraJson, bool isBrowser) =>
        Services.mVantkitWebView.OpenUrl(url, screenType, isFullScreen, isUseURLEncode, extraJson, isBrowser);
}
