/*
 * Holds the wording of log messages as plain constants, grouped by the phase of the game that
 * writes them. Unlike the texts in Texts, they involve no lookup in a translation table, so a
 * search for the Chinese wording works whatever language the player uses. Many are only the
 * beginning or the middle of a line: a colon, comma, equals sign or space at an end marks where
 * the caller joins a value. Keep that punctuation when editing, or text and value run together.
 */
namespace KX.Core;

/// <summary>Log messages in Chinese, which the people who read players' logs search for. The names translate them.</summary>
internal static class LogTexts
{
    // ---- Start-up -----------------------------------------------------------------------------------------------

    public const string SettingLog = "设置打印日志开关";
    public const string ReportsAreOn = "开启日志上报";
    /// <summary>
    /// Ends in a space, which separates it from whatever is appended.
    /// </summary>
    public const string ErrorReported = "错误日志上传 ";
    public const string CheckingMachine = "设备支持判断";
    public const string MachineTooWeak = "设备硬件校验不通过，退出游戏！";
    public const string SettingOrientation = "初始化屏幕方向";
    public const string ChangingScene = "切换场景";
    public const string LoadingScripts = "开始加载lua脚本";
    public const string ScriptsLoaded = "lua脚本加载完毕";
    /// <summary>
    /// The leading number, like those of IsRedirected and UpdateBegins, is part of the wording and
    /// not computed, so reordering the steps doesn't renumber it.
    /// </summary>
    public const string LoadingShaders = "0.开始svc加载:";
    public const string PreparingShader = "初始化SVC";
    public const string ShadersReady = "SVC 初始化完成";
    public const string KitStarts = "surgel初始化";
    public const string IsSimulator = "设备是不是模拟器：";
    public const string Has32Bits = "32位机器";
    public const string Has64Bits = "64位机器";
    public const string NoFacade = "Facade.instance 没初始化";

    // ---- Updates ------------------------------------------------------------------------------------------------

    public const string IsRedirected = "3.是否重定向，";
    public const string UpdateBegins = "6.开始更新";
    /// <summary>
    /// Says that STAB.json doesn't exist locally and that default values will be used. It ends in
    /// "path=", ready for the path.
    /// </summary>
    public const string NoConfigurationOfKit = "本地不存在STAB.json，将使用默认值。 热更方式:surgelTorrin,path=";
    public const string NoChannelOfKit = "使用了surgeltorrin热更却没有配置当前Flag对应的Surgel/Torrin渠道,将使用测试热更渠道.Flag=";
    public const string KitUnpacks = "执行首包解压";
    public const string KitUnpacked = "首包解压完成";
    public const string KitUpdatesResources = "执行灰度资源更新，";
    public const string KitUpdatesProgram = "执行灰度APP更新，";
    public const string KitUpdateFinished = "surgel灰度更新完成";
    public const string KitHasNothingNew = "Surgel: 已经是最新版本,不需要更新";
    public const string KitHasNewVersion = "获取到新版本:";
    public const string PlayerDeclines = "玩家不更新,跳过";
    public const string KitLacksFile = "文件不存在,请检查最新torrin资源和json配置:";
    public const string CodeUpdateFinished = "velmoraandroid.dll更新完成，重启游戏!";
    /// <summary>
    /// Has neither colon nor space at its end, so an appended stage follows the last character
    /// directly.
    /// </summary>
    public const string StageIs = "stage更新为";
    public const string SubPackage = "torrinLog 分包";
    public const string IsComplete = "下载完成";
    public const string ServerListBegins = "开始 DownloadServerList,";
    public const string NoOwnAddress = "DownloadServerList 获取ip地址失败 ";
    public const string NoServerList = "DownloadServerList 获取服务器列表失败 ";
    public const string FileIsMissing = "不存在文件";
    public const string UnpackingScripts = "开始解压内置lua ";
    public const string UnpackingScriptVersion = "开始解压内置lua版本";
    public const string ScriptVersion = "当前lua版本：";
    /// <summary>
    /// Begins with a space so that it can continue a line, for example after ScriptVersion and its
    /// value.
    /// </summary>
    public const string ScriptCount = " 当前lua数量";
    public const string ChangedScripts = "lua差异文件数量：";
    public const string DownloadFailed = "  下载失败";
    /// <summary>
    /// Ends in a line break, so what is appended starts on a line of its own.
    /// </summary>
    public const string NotOnTheServer = "  资源服上不存在的bundle:\n";
    /// <summary>
    /// This text and the next spell out a type and a method as plain characters, which a renaming
    /// tool may leave unchanged.
    /// </summary>
    public const string AllDownloaded = "TargetResourcesUpdater StartSmallBundlesDownload 已下载完成";
    public const string DownloadRunsAlready = "TargetResourcesUpdater StartSmallBundlesDownload 重复开启下载";
    /// <summary>
    /// Shares its Chinese wording, "stop the sub-package download", with the two other pause
    /// messages below. Only the endings differ: 999 here, 1111 in the background, 222 without a
    /// network. DownloadEnds also ends in 999, so the digits alone don't identify a message.
    /// </summary>
    public const string DownloadPauses = "停止分包下载-------------999";
    public const string DownloadEnds = "关闭下载线程-------------999";
    public const string DownloadPausedInBackground = "停止分包下载1111";
    public const string DownloadPausedWithoutNetwork = "停止分包下载222";

    // ---- World and loading --------------------------------------------------------------------------------------

    public const string EnteringMap = "进入地图------------";
    public const string NoGroundTemplate = "没找到地形预制体-----------------------";
    public const string NoGroundData = "没找到地形数据,不初始化--";
    /// <summary>
    /// Its digits also end DownloadPausedInBackground, and a search for 222 finds MapHasNoHeights
    /// too. Search for the words as well.
    /// </summary>
    public const string MapHasHeights = "当前地图有高度图----1111";
    public const string MapHasNoHeights = "当前地图无高度图----2222";
    public const string StillNotFound = "还是没找到";
    public const string ResourceNotLoaded = "资源加载失败-------------------";
    public const string NotInTheGame = " 资源不在游戏内!";
    public const string NoFont = "找不到字体：";
    public const string NoCharactersOfFont = "找不到文字数据：";
    /// <summary>
    /// Ends with a label for the prefab's path, as does NoTemplateForPool. Without the path, the
    /// line doesn't tell which pool is meant.
    /// </summary>
    public const string PoolExists = "已经有这个池子了，小傻瓜！  预制体路径：";
    public const string NoTemplateForPool = "加载不到这个Obj啊！！   预制体路径：";
    public const string IsDestroyed = "销毁了";
    public const string NoTarget = "Target 为空！！！ ";
    public const string ForeignConnection = "由于conn ！= connection,拒绝了收到的消息";

    // ---- Launch by another application for an account -----------------------------------------------------------

    public const string OtherAccount = "异账号";
    /// <summary>
    /// Of the ticket messages, this one and TicketRefreshed state that the game has nothing to do,
    /// while NewTicket states that it must watch the result of the login callback.
    /// </summary>
    public const string SameTicket = "使用原有票据登录，游戏无需处理";
    public const string NewTicket = "本地无openid，拉起有票据，使用新票据登录，将自动触发切换游戏账号逻辑（SwitchUser），游戏需监控登录的回调结果";
    public const string NoValidTicket = "票据均无效，进入登录页面";
    public const string ChooseAccount = " 需要弹出异帐号提示";
    public const string TicketRefreshed = "新旧 openid 相同，票据不同。刷新登录票据，游戏无需处理";
}
