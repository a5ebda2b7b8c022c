using KX.Const;

namespace KX.Core;

/// <summary>
/// The program's own texts for players, in Chinese or English. They are available before any script runs. Each text is also the key of its
/// translation in "updaterLanguage".
/// </summary>
internal static class Texts
{
    // ---- Loading screen --------------------------------------------------------------------------------------

    public static string Preparing => Of("铁匠汉斯正在为您制定武器");

    public static string Unpacking => Of("正在努力解压中，解压不消耗流量");

    public static string ScriptsUpdated => Of("正在扬帆起航，即将通过海洋之心");

    public static string StartingScripts => Of("扬帆起航...");

    public static string AlmostThere => Of("即将开始你的征程，为了战士的荣耀");

    /// <summary>The progress of a download. Placeholders: {0} of {1} at {2} per second, as sizes with their units; {3} of {4} files.</summary>
    public static string Downloading => Of("资源更新中 已下载大小{0}/{1} 速度{2}/s 文件个数：{3}/{4}个");

    // ---- Progress of the publisher's kits: {0} of {1} -------------------------------------------------------

    public static string UnpackingResources => Of("{0}MB / {1}MB,正在解压资源，请不要退出程序(此过程不消耗流量)");

    /// <summary>The progress of the download of a new program. Placeholder {2}: the speed in kilobytes per second.</summary>
    public static string DownloadingProgram => Of("{0}MB / {1}MB, 检查到整包更新,正在下载安装包，当前下载速度:{2}KB/s");

    /// <summary>Asks the player to install a new version of the program. Placeholder {0}: the path of its file.</summary>
    public static string InstallYourself => Of("A newer version of the game lies in {0}. Install it, and start again.");

    public static string DownloadingCode => Of("{0}/{1}, 正在更新重要组件,请稍候");

    public static string DownloadingGame => Of("{0}MB/{1}MB, 正在更新首包资源,请稍候");

    public static string DownloadingSubPackage => Of("{0}MB/{1}MB, 正在更新分包资源,请稍候");

    // ---- Skill slots -----------------------------------------------------------------------------------------

    public static string NoSkill => Of("未解锁");

    public static string UnnamedSkill => Of("技能1");

    // ---- Message boxes ---------------------------------------------------------------------------------------

    public static string Notice => Of("提示");

    public static string Confirm => Of("确认");

    public static string Quit => Of("退出游戏");

    public static string TryAgain => Of("Try again");

    public static string ConnectAgain => Of("重新链接");

    public static string NoAnswer => Of("网络超时，是否重新连接？");

    public static string CheckClock => Of("请检查电脑的日期和时间。");

    public static string MachineTooWeak => Of("我们致力于提供更高美术品质的游戏体验，因此对机型最低配置有一定要求，建议您使用更高配置机型尝试。");

    public static string RestartForCode => Of("检测到重要更新,需要重启后再进行游戏");

    public static string CantStart => Of("The game can't start");

    public static string DamagedFiles => Of("Some of the game's files are damaged. If trying again does not help, install it anew.");

    /// <summary>Shown when a script error stops the start. Placeholder {0}: the file and the error.</summary>
    public static string DamagedScripts => Of("{0}\nTrying again brings the scripts back as they came.");

    public static string SomethingMissing => Of("Something is missing");

    /// <summary>The text of the message box for a panel that can't be loaded. Placeholder {0}: the name of the panel.</summary>
    public static string DamagedPanel => Of("{0} can't be shown: its files are damaged. If trying again does not help, install the game anew.");

    // ---- Sharing ---------------------------------------------------------------------------------------------

    public static string MirrinIsMissing => Of("由于您未安装Mirrin，导致无法分享");

    public static string SharedLink => Of("链接分享");

    /// <summary>Returns the localized text for a key; the key itself without a translation.</summary>
    public static string Of(string key) => GameConst.LANGUAGES.GetValueOrDefault(key, key);
}
