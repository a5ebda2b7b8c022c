using Engine.Graphics;
using KX.Const;
using KX.Manager;

namespace KX.Utility;

// What the start, the updaters, the account services and the scripts tell each other. None of it outlives the process.
public static partial class PUtil
{
    // ---- Which build this is ---------------------------------------------------------------------------------

    /// <summary>The version of the installed package.</summary>
    [Exposed] public const string myApkVersion = "4.0.0";

    /// <summary>The newest package that the server offers.</summary>
    [Exposed] public static string apkVersion = "";

    [Exposed] public static string appVersion = "";
    [Exposed] public static int resVersion;
    [Exposed] public static int luaVersion;

    /// <summary>Tells special builds apart; the updaters set it.</summary>
    [Exposed] public static string? flag;

    public static string buildVer = "";

    /// <summary>The package lacks some resources, which are fetched later.</summary>
    public static bool isBase;

    // ---- Whose build it is, and on what device ---------------------------------------------------------------

    [Exposed] public static int platformId = -1;
    [Exposed] public static int channelId = -1;
    [Exposed] public static int ZoffaChannelId = -1;
    [Exposed] public static int MirrinChannelId = -1;

    [Exposed] public static string mobilName = "";
    [Exposed] public static string androidUdid = "";
    [Exposed] public static string mobileIMEI = "";

    /// <summary>The address that the server saw the client under.</summary>
    [Exposed] public static string myIp = "";

    public static bool isOpenCheckAndroidUdid;

    // ---- Addresses -------------------------------------------------------------------------------------------

    /// <summary>The folder of this kind of build on the update server.</summary>
    [Exposed] public static string ZoffatribeUrl = "";

    /// <summary>Where the news for players come from; the number of the platform belongs behind it.</summary>
    [Exposed] public static string noticeUrl = $"{ClientSettings.Current.NoticeServer}/dornapi?action=Loginnote&platform=";

    [Exposed] public static string? loginUrl;
    [Exposed] public static string? imieUrl1;
    [Exposed] public static string? imieUrl2;
    [Exposed] public static string? getipUrl;
    [Exposed] public static string new_privacy_url = "";
    [Exposed] public static string apkDownloadUrl = "";
    [Exposed] public static string tipUrl = "";
    [Exposed] public static string? vantkitFriendUrl;
    public static string? appStoreUrl;
    public static string webGameUrl = "";
    public static string configUrl = "";

    // ---- Updating --------------------------------------------------------------------------------------------

    [Exposed] public static bool enableUpdater = true;

    /// <summary>Take servers and updates from inside the house.</summary>
    [Exposed] public static bool isInSide;

    [Exposed] public static bool downloadCheckMD5 = true;
    [Exposed] public static bool isHideProgerssBar;
    [Exposed] public static int serverConfigMarker;
    [Exposed] public static string serverConfigVer = "";
    [Exposed] public static string tipVer = "";
    [Exposed] public static string noticeVer = "";
    [Exposed] public static string reviewSwitchJson = "";
    public static int apkSize;
    public static bool isDllUpdate;
    public static bool checkServerBuildVersionIsNew;
    public static bool isOldPlayerInNewPackcage;

    public static string NET_TYPE_INSIDE = "Intranet";
    public static string NET_TYPE_OUTSIDE = "Internet";
    public static string net_type = NET_TYPE_INSIDE;

    // ---- What a partial package fetches later ----------------------------------------------------------------

    [Exposed] public static int smallPkgCount;
    [Exposed] public static int targetABDownloadIndex = 1;
    [Exposed] public static string targetLuaInfoPath = "";
    [Exposed] public static bool isSmallABDownloadFinished;
    [Exposed] public static bool targetSubpackcageJsonGetDone;
    [Exposed] public static bool isAvailMemEnoughForTargetABs = true;
    public static string targetABInfoPath = "";

    // ---- Servers and notices ---------------------------------------------------------------------------------

    [Exposed] public static int isConnectServer;
    [Exposed] public static bool servNavType;
    [Exposed] public static int serverMapTreeId = 1;

    /// <summary>Not 0: ask the directory of the released game.</summary>
    public static int vantkitDirReleaseUrl;

    /// <summary>The servers, by the category they stand in.</summary>
    [Exposed] public static Dictionary<int, List<VantkitServerleft>> serverLeafList = [];

    /// <summary>The categories, by their number.</summary>
    [Exposed] public static Dictionary<int, VantkitServernode> serverNodelist = [];

    [Exposed] public static List<VantkitNoticeData> vantkitNoticeDatas = [];

    // ---- The player's account --------------------------------------------------------------------------------

    [Exposed] public static int vantkit_gameCenter_login;
    [Exposed] public static string? vantkit_user_name;

    /// <summary>The picture that the player goes by there, once it is fetched.</summary>
    [Exposed] public static Texture? vantkit_pitcute;

    [Exposed] public static int vantkit_install_channel;
    [Exposed] public static int vantkit_reg_channel;
    [Exposed] public static int vantkitRegChannel;
    public static int vantkit_channelid;
}
