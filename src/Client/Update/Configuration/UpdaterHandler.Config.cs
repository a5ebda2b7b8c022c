using KX.Const;
using KX.Core;

namespace Velmora.Manager;

public partial class UpdaterHandler
{
    /// <summary>What the update server says of this kind of build.</summary>
    public sealed class UpdaterConfig
    {
        static UpdaterConfig() => Facade.Over += static () => Current = BeforeAny;

        /// <summary>The one that was read last.</summary>
        public static UpdaterConfig Current { get; internal set; } = BeforeAny;

        private static UpdaterConfig BeforeAny => new() { enableUpdater = true };

        public bool isRC;
        public bool enableUpdater;

        /// <summary>Where the list of game servers is, for switch 1 and for all others.</summary>
        public string? serverListURL;
        public string serverListURL2 = "";
        public int serverListSwitch = 1;

        /// <summary>Where the news for players come from; the number of the platform belongs behind it.</summary>
        public string noticeUrl = $"{ClientSettings.Current.NoticeServer}/dornapi?action=Loginnote&platform=";

        /// <summary>Take servers and updates from inside the house.</summary>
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
    }
}
