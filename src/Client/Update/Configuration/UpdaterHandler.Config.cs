using KX.Const;
using KX.Core;

namespace Velmora.Manager;

public partial class UpdaterHandler
{
    /// <summary>The update configuration that the server publishes for this kind of build.</summary>
    public sealed class UpdaterConfig
    {
        static UpdaterConfig() => Facade.Over += static () => Current = BeforeAny;

        /// <summary>The configuration that was read last. Until one is read, it has default values, and updates are enabled.</summary>
        public static UpdaterConfig Current { get; internal set; } = BeforeAny;

        private static UpdaterConfig BeforeAny => new() { enableUpdater = true };

        public bool isRC;
        public bool enableUpdater;

        /// <summary>
        /// The address of the list of game servers if <see cref="serverListSwitch"/> is 1. Otherwise <see cref="serverListURL2"/> is used.
        /// </summary>
        public string? serverListURL;
        public string serverListURL2 = "";
        public int serverListSwitch = 1;

        /// <summary>The address of the notices for players, without the platform id at its end. Only stored, for scripts.</summary>
        public string noticeUrl = $"{ClientSettings.Current.NoticeServer}/dornapi?action=Loginnote&platform=";

        /// <summary>Whether the game servers are those of the developer's internal network.</summary>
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

        /// <summary>The address of a configuration that replaces this one if <see cref="appVersion"/> is the installed version.</summary>
        public string redirectUrl = "";

        public int smallPkgCount;

        /// <summary>The base address of the updates, on every platform.</summary>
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
