/*
 * Gives scripts one flat set of static properties for state that is spread over other modules. A
 * typical property stores nothing: its getter and setter go straight to the build, the published
 * configuration, the updaters, the server directory or the player's account, so scripts and C#
 * code work on the same value. Other values are stored here, some with a fallback that applies
 * until a script sets them. The static constructor runs before the first use of the class and
 * subscribes once to Facade.Over. Its handler resets the stored values that it lists, and leaves
 * forwarded values to their owners.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Engine.Graphics;
using KX.Core;
using KX.Manager;
using VantkitVelmora;
using UpdaterConfig = Velmora.Manager.UpdaterHandler.UpdaterConfig;
using UpdaterHandler = Velmora.Manager.UpdaterHandler;

namespace KX.Utility;

// Script access to the state of other modules. C# code uses those modules directly.
public static partial class PUtil
{
    /// <summary>When the game ends, resets the values that this class stores.</summary>
    static PUtil() => Facade.Over += static () =>
    {
        (androidUdid, serverConfigVer, isConnectServer, downloadCheckMD5) = ("", "", 0, true);
        // Null empties the backing field, so the getter falls back to Device.Model again.
        // AllowNull permits the assignment although the getter's type is not nullable. A new
        // property of this kind needs its own line here to be reset.
        mobilName = null;
        mobileIMEI = null;
        // From here on the path comes from the updater again, not from the last value that a
        // script set.
        targetLuaInfoPath = null;
    };

    /// <summary>
    /// Looks up the current configuration on each access and keeps no reference. If
    /// UpdaterConfig.Current is replaced, the properties that use it read and write the new object
    /// at once.
    /// </summary>
    private static UpdaterConfig Published => UpdaterConfig.Current;

    /// <summary>
    /// Serves the properties about target bundles, which thus share the one updater's progress
    /// instead of a copy of it.
    /// </summary>
    private static TargetResourcesUpdater Later => TargetResourcesUpdater.Instance;

    /// <summary>
    /// Also looked up anew each time, so a change of PlayerAccount.Current shows in the account
    /// properties and in vantkit_channelid without further steps.
    /// </summary>
    private static PlayerAccount Player => PlayerAccount.Current;

    // ---- Build and device ------------------------------------------------------------------------------------

    [Exposed] public static string myApkVersion => Application.Version;

    [Exposed] public static string? flag { get => ClientBuild.Flag; set => ClientBuild.Flag = value; }
    [Exposed] public static int platformId { get => ClientBuild.PlatformId; set => ClientBuild.PlatformId = value; }
    [Exposed] public static int channelId { get => ClientBuild.ChannelId; set => ClientBuild.ChannelId = value; }
    /// <summary>
    /// Returns what a script has set, else the model that the device reports. Only null counts as
    /// not set: after a script sets "", the getter returns "" and not Device.Model.
    /// </summary>
    [Exposed, AllowNull] public static string mobilName { get => field ?? Device.Model; set; }
    /// <summary>
    /// Works like mobilName, but falls back to the random-access id that StartupTelemetry keeps for
    /// the installation, not to a number read from the hardware here.
    /// </summary>
    [Exposed, AllowNull] public static string mobileIMEI { get => field ?? StartupTelemetry.InstallationId; set; }
    /// <summary>
    /// Stored in ServerListUpdater, so the handler for the end of the game does not touch it.
    /// </summary>
    [Exposed] public static string myIp { get => ServerListUpdater.myIp; set => ServerListUpdater.myIp = value; }

    /// <summary>The text with the list of devices with early access; empty until it is downloaded. Only scripts read it.</summary>
    [Exposed] public static string androidUdid = "";

    // ---- Configuration from the update server ----------------------------------------------------------------

    [Exposed] public static string apkVersion { get => Published.apkVersion; set => Published.apkVersion = value; }
    [Exposed] public static string appVersion { get => Published.appVersion; set => Published.appVersion = value; }
    [Exposed] public static int resVersion { get => Published.resVersion; set => Published.resVersion = value; }
    [Exposed] public static int luaVersion { get => Published.luaVersion; set => Published.luaVersion = value; }
    [Exposed] public static int ZoffaChannelId { get => Published.ZoffaChannelId; set => Published.ZoffaChannelId = value; }
    [Exposed] public static int MirrinChannelId { get => Published.MirrinChannelId; set => Published.MirrinChannelId = value; }
    [Exposed] public static string noticeUrl { get => Published.noticeUrl; set => Published.noticeUrl = value; }
    [Exposed] public static string loginUrl { get => Published.loginUrl; set => Published.loginUrl = value; }
    [Exposed] public static string getipUrl { get => Published.getipUrl; set => Published.getipUrl = value; }
    [Exposed] public static string new_privacy_url { get => Published.new_privacy_url; set => Published.new_privacy_url = value; }
    [Exposed] public static string apkDownloadUrl { get => Published.apkDownloadUrl; set => Published.apkDownloadUrl = value; }
    [Exposed] public static string tipUrl { get => Published.tipUrl; set => Published.tipUrl = value; }
    [Exposed] public static string vantkitFriendUrl { get => Published.vantkitFriendUrl; set => Published.vantkitFriendUrl = value; }
    [Exposed] public static bool enableUpdater { get => Published.enableUpdater; set => Published.enableUpdater = value; }
    /// <summary>
    /// Spelled differently from isInside in the configuration. Scripts look members up by name, so
    /// renaming this one to match would break those that use it.
    /// </summary>
    [Exposed] public static bool isInSide { get => Published.isInside; set => Published.isInside = value; }
    [Exposed] public static bool isHideProgerssBar { get => Published.isHideProgerssBar; set => Published.isHideProgerssBar = value; }
    [Exposed] public static string tipVer { get => Published.tipVer; set => Published.tipVer = value; }
    [Exposed] public static string noticeVer { get => Published.noticeVer; set => Published.noticeVer = value; }
    [Exposed] public static string reviewSwitchJson { get => Published.reviewSwitchJson; set => Published.reviewSwitchJson = value; }
    [Exposed] public static int smallPkgCount { get => Published.smallPkgCount; set => Published.smallPkgCount = value; }
    [Exposed] public static bool servNavType { get => Published.servNavType; set => Published.servNavType = value; }

    // ---- Updates ---------------------------------------------------------------------------------------------

    [Exposed] public static string ZoffatribeUrl { get => UpdaterHandler.ServerFolder; set => UpdaterHandler.ServerFolder = value; }
    [Exposed] public static int serverConfigMarker { get => UpdaterHandler.serverConfigMarker; set => UpdaterHandler.serverConfigMarker = value; }
    /// <summary>
    /// The numbers run against the order of use that the targets' names suggest: imieUrl1 is the
    /// alternative address, and imieUrl2 the main one. Take care not to swap them when editing.
    /// </summary>
    [Exposed] public static string? imieUrl1 { get => StartupTelemetry.AlternativeAddress; set => StartupTelemetry.AlternativeAddress = value; }
    [Exposed] public static string? imieUrl2 { get => StartupTelemetry.Address; set => StartupTelemetry.Address = value; }
    /// <summary>
    /// Tries three sources in turn: the path set by a script, the updater's pkgPatchLuaURL, and ""
    /// if there is no updater or it has no address. The fallback is evaluated on each read and
    /// never stored, so the result can change from "" to an address once LuaUpdater.instance
    /// exists.
    /// </summary>
    [Exposed, AllowNull] public static string targetLuaInfoPath { get => field ?? LuaUpdater.instance?.updaterHandler.pkgPatchLuaURL ?? ""; set; }
    [Exposed] public static int targetABDownloadIndex { get => Later.targetABDownloadIndex; set => Later.targetABDownloadIndex = value; }
    [Exposed] public static bool isSmallABDownloadFinished { get => Later.isSmallABDownloadFinished; set => Later.isSmallABDownloadFinished = value; }
    [Exposed] public static bool targetSubpackcageJsonGetDone { get => Later.targetSubpackcageJsonGetDone; set => Later.targetSubpackcageJsonGetDone = value; }
    [Exposed] public static bool isAvailMemEnoughForTargetABs { get => Later.isAvailMemEnoughForTargetABs; set => Later.isAvailMemEnoughForTargetABs = value; }

    /// <summary>Not read: downloads are always verified by their hash. Scripts may still set it.</summary>
    [Exposed] public static bool downloadCheckMD5 = true;

    /// <summary>
    /// Stored only here and back to "" when the game ends. It is separate from serverConfigMarker,
    /// which belongs to UpdaterHandler.
    /// </summary>
    [Exposed] public static string serverConfigVer = "";

    // ---- Servers, notices and the player's account -----------------------------------------------------------

    [Exposed] public static int isConnectServer;
    [Exposed] public static int serverMapTreeId { get => WendrelGlobalConf.TreeId; set => WendrelGlobalConf.TreeId = value; }
    [Exposed] public static Dictionary<int, List<VantkitServerleft>> serverLeafList { get => ServerDirectory.Servers; set => ServerDirectory.Servers = value; }
    [Exposed] public static Dictionary<int, VantkitServernode> serverNodelist { get => ServerDirectory.Categories; set => ServerDirectory.Categories = value; }
    [Exposed] public static List<VantkitNoticeData> vantkitNoticeDatas { get => VantkitNoticeModule.Notices; set => VantkitNoticeModule.Notices = value; }
    [Exposed] public static string? vantkit_user_name { get => Player.Name; set => Player.Name = value; }
    [Exposed] public static Texture? vantkit_pitcute { get => Player.Picture; set => Player.Picture = value; }
    /// <summary>
    /// Goes to Player.Channel, the value that vantkit_channelid returns, and not to
    /// Player.RegistrationChannel. The similarly named vantkit_reg_channel covers that one, so the
    /// two are not interchangeable.
    /// </summary>
    [Exposed] public static int vantkitRegChannel { get => Player.Channel; set => Player.Channel = value; }
    [Exposed] public static int vantkit_reg_channel { get => Player.RegistrationChannel; set => Player.RegistrationChannel = value; }
    [Exposed] public static int vantkit_install_channel { get => Player.InstallationChannel; set => Player.InstallationChannel = value; }
    [Exposed] public static int vantkit_gameCenter_login { get => Player.GameCentre; set => Player.GameCentre = value; }

    // ---- Not for scripts -------------------------------------------------------------------------------------

    public static CommonCfg? commonCfg { get => CommonCfg.Current; set => CommonCfg.Current = value; }

    /// <inheritdoc cref="CommonCfg.Load"/>
    public static IEnumerator InitCommonCfg() => CommonCfg.Load();

    /// <summary>
    /// Read-only counterpart of vantkitRegChannel for C# code: after a script sets that to 7, both
    /// read the same Player.Channel.
    /// </summary>
    public static int vantkit_channelid => Player.Channel;
    /// <summary>
    /// Follows the updater like targetLuaInfoPath, but with pkgPatchURL and without a value that
    /// can be set. Empty while there is no updater.
    /// </summary>
    public static string targetABInfoPath => LuaUpdater.instance?.updaterHandler.pkgPatchURL ?? "";

    /// <summary>Whether downloaded bundles have method patches that were not installed in this run.</summary>
    public static bool isDllUpdate { get => RemendoManager.isDllUpdate; set => RemendoManager.isDllUpdate = value; }

    public static bool isOldPlayerInNewPackcage;

    public static string NET_TYPE_INSIDE = "Intranet";
    public static string NET_TYPE_OUTSIDE = "Internet";
    /// <summary>
    /// Must stay below NET_TYPE_INSIDE and in the same part of the class. Static fields are
    /// initialized in the order of the text, so above it this would start as null.
    /// </summary>
    public static string net_type = NET_TYPE_INSIDE;
}
