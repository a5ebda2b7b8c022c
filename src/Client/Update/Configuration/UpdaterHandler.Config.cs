using KX.Utility;

namespace Velmora.Manager;

public partial class UpdaterHandler
{
    /// <summary>What the update server says of this kind of build.</summary>
    public sealed class UpdaterConfig
    {
        public bool isRC;
        public bool enableUpdater;

        /// <summary>Where the list of game servers is, for switch 1 and for all others.</summary>
        public string? serverListURL;
        public string serverListURL2 = "";
        public int serverListSwitch = 1;

        public string? noticeUrl;
        public bool isInside;
        public string appVersion = "";
        public int resVersion;
        public int luaVersion;
        public string noticeVer = "";
        public string tipUrl = "";
        public string tipVer = "";
        public bool isOpenCheckAndroidUdid;
        public string configUrl = "";
        public string webGameUrl = "";

        /// <summary>Another configuration that goes in the place of this one.</summary>
        public string redirectUrl = "";

        public int smallPkgCount;

        /// <summary>What the addresses of all patches start with.</summary>
        public string androidMainUrl = "";

        public string loginUrl = "";
        public string getipUrl = "";
        public int ZoffaChannelId = -1;
        public int MirrinChannelId = -1;
        public bool servNavType;
        public string ZoffatribeUrl = "";
        public int serverMapTreeId = 1;
        public int vantkitDirReleaseUrl;
        public string vantkitFriendUrl = "";
        public string new_privacy_url = "";
        public string reviewSwitchJson = "";
        public bool isHideProgerssBar;
        public string appStoreUrl = "";
        public string apkDownloadUrl = "";
        public string apkVersion = "";
        public int apkSize;

        /// <summary>Tells the rest of the game what it asks for by itself.</summary>
        internal void Share()
        {
            // Without one, the address from the client's own settings stays.
            if (noticeUrl is not null) PUtil.noticeUrl = noticeUrl;
            PUtil.isInSide = isInside;
            PUtil.appVersion = appVersion;
            PUtil.luaVersion = luaVersion;
            PUtil.resVersion = resVersion;
            PUtil.tipUrl = tipUrl;
            PUtil.tipVer = tipVer;
            PUtil.noticeVer = noticeVer;
            PUtil.isOpenCheckAndroidUdid = isOpenCheckAndroidUdid;
            PUtil.configUrl = configUrl;
            PUtil.webGameUrl = webGameUrl;
            PUtil.smallPkgCount = smallPkgCount;
            PUtil.loginUrl = loginUrl;
            PUtil.getipUrl = getipUrl;
            PUtil.ZoffaChannelId = ZoffaChannelId;
            PUtil.MirrinChannelId = MirrinChannelId;
            PUtil.vantkitDirReleaseUrl = vantkitDirReleaseUrl;
            PUtil.serverMapTreeId = serverMapTreeId;
            PUtil.vantkitFriendUrl = vantkitFriendUrl;
            PUtil.appStoreUrl = appStoreUrl;
        }

        /// <summary>The rest of it, which counts only once no other configuration can follow.</summary>
        internal void ShareFinally()
        {
            PVersion.InitServerPkgVersion(PUtil.appVersion);
            PVersion.InitServerLuaVersion(PUtil.luaVersion);
            PVersion.InitServerResVersion(PUtil.resVersion);
            PUtil.enableUpdater = enableUpdater;
            PUtil.servNavType = servNavType;
            PUtil.new_privacy_url = new_privacy_url;
            PUtil.reviewSwitchJson = reviewSwitchJson;
            PUtil.isHideProgerssBar = isHideProgerssBar;
            PUtil.apkDownloadUrl = apkDownloadUrl;
            PUtil.apkVersion = apkVersion;
            PUtil.apkSize = apkSize;
        }
    }
}
