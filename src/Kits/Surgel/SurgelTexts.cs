/*
 * Supplies the wording for an update's progress and errors in Chinese or English. The private
 * constructor is called only for the two shared instances, each with its own tables and fallback
 * texts. A caller picks an instance and passes stage numbers or error types to its lookups, which
 * answer with a general text for values that the tables lack. Download amounts are formatted by a
 * static method, as they look the same in both languages.
 */
using System.Globalization;
using QuivMobile;

namespace Nimbrel.Surgel;

/// <summary>
/// Has no member for 0, so the default value of this type names neither language.
/// </summary>
public enum StringInitType
{
    Chinese = 1,
    English = 2,
}

/// <summary>The texts of the update kit for its stages and errors, in one language.</summary>
internal sealed class SurgelTexts
{
    /// <summary>
    /// The one stage whose text also depends on the type of the running update, so both the tables
    /// and the lookup refer to it.
    /// </summary>
    private const int GettingVersion = 69;
    private const int Kilobyte = 1024, Megabyte = 1024 * 1024;

    /// <summary>
    /// Keyed by stage number, with gaps: 78 has no entry, for example, and gets the text of
    /// anyStep.
    /// </summary>
    private readonly Dictionary<int, string> steps;
    private readonly Dictionary<QuivErrorType, string> errors;
    private readonly string gettingSourceVersion, anyStep, anyError;

    /// <summary>
    /// Keeps the dictionaries it is given without copying them. Nothing changes them afterwards.
    /// </summary>
    private SurgelTexts(Dictionary<int, string> steps, string gettingSourceVersion, string anyStep, Dictionary<QuivErrorType, string> errors, string anyError) =>
        (this.steps, this.gettingSourceVersion, this.anyStep, this.errors, this.anyError) = (steps, gettingSourceVersion, anyStep, errors, anyError);

    /// <summary>
    /// Has the same keys as the English tables. A stage or error added to one language alone would
    /// show the general text in the other.
    /// </summary>
    public static SurgelTexts Chinese { get; } = new(
        new()
        {
            [10] = "释放资源",
            [GettingVersion] = "获取程序版本信息",
            [71] = "下载配置文件",
            [72] = "下载差异文件",
            [73] = "下载文件",
            [74] = "校验文件",
            [75] = "校验文件",
            [76] = "校验文件",
            [77] = "校验文件",
            [79] = "校验文件",
            [91] = "下载配置文件",
            [92] = "准备更新",
            [93] = "分析差异",
            [94] = "下载资源",
            [95] = "解压资源",
        },
        gettingSourceVersion: "获取资源版本信息",
        anyStep: "正在更新中",
        new()
        {
            [QuivErrorType.Network] = "网络错误，请确认网络状态后重试",
            [QuivErrorType.NetTimeout] = "网络超时，请确认网络状态后重试",
            [QuivErrorType.NoSpace] = "磁盘空间不足，请清理空间后重试",
            [QuivErrorType.OtherSystemError] = "系统错误，请重启手机",
            [QuivErrorType.OtherError] = "系统错误，请重启手机",
            [QuivErrorType.VersionNotSupported] = "当前版本不支持更新，请到市场上下载最新版本",
            [QuivErrorType.CantTell] = "未知错误，检查网络，检查磁盘空间后重启更新",
            [QuivErrorType.NetNotSupported] = "当前的环境下载异常，请到市场下载最新版本",
        },
        anyError: "更新失败");

    public static SurgelTexts English { get; } = new(
        new()
        {
            [10] = "Unpacking Game Resources",
            [GettingVersion] = "Getting Version Info",
            [71] = "Downloading Configuration File",
            [72] = "Downloading Files",
            [73] = "Downloading Files",
            [74] = "Checking Files",
            [75] = "Checking Files",
            [76] = "Checking Files",
            [77] = "Checking Files",
            [79] = "Checking Files",
            [91] = "Downloading Configuration File",
            [92] = "Preparing to Update",
            [93] = "Analyzing Files",
            [94] = "Downloading Resources",
            [95] = "Unpacking Game Resources",
        },
        gettingSourceVersion: "Getting Version Info",
        anyStep: "Updating.",
        new()
        {
            [QuivErrorType.Network] = "Connection Error. Please Check your Internet Connection.",
            [QuivErrorType.NetTimeout] = "Connection Timeout. Please Check your Internet Connection.",
            [QuivErrorType.NoSpace] = "Not Enough Storage Space. Please Make Room for the Update.",
            [QuivErrorType.OtherSystemError] = "System Error. Please Try Again after Rebooting.",
            [QuivErrorType.OtherError] = "System Error. Please Try Again after Rebooting.",
            [QuivErrorType.VersionNotSupported] = "The Current Version is Too Old. Please Download the Latest Version.",
            [QuivErrorType.CantTell] = "Unknown Error. Try Again after Checking Your Internet Connection and Storage Space.",
            [QuivErrorType.NetNotSupported] = "Connection Error. Please Get the Latest Version of the App.",
        },
        anyError: "Update Failed");

    /// <summary>Returns the text for a stage of the running update, and whether the stage is a download.</summary>
    public (string Text, bool IsDownload) Of(int stage, UpdateType running) => (
        stage == GettingVersion && running == UpdateType.Source ? gettingSourceVersion : steps.GetValueOrDefault(stage, anyStep),
        stage is 71 or 72 or 73 or 91 or 94);

    /// <summary>
    /// An error type without an entry gets the general failure text instead of an exception.
    /// </summary>
    public string Of(QuivErrorType error) => errors.GetValueOrDefault(error, anyError);

    /// <summary>
    /// Both amounts share the unit chosen by the total, so they stay comparable: 512 KB of 3 MB
    /// gives "[0.50MB/3.00MB]".
    /// </summary>
    public static string Sizes(long now, long total)
    {
        // A total of exactly 1048576 bytes is already shown in MB; a total of 0 gives "0.00KB", as
        // nothing is divided by it.
        var (unit, name) = total >= Megabyte ? (Megabyte, "MB") : (Kilobyte, "KB");
        // The cast to double keeps the fraction: 1536 bytes are "1.50KB", not 1. The invariant
        // culture keeps the decimal point on devices whose language uses a comma.
        return string.Create(CultureInfo.InvariantCulture, $"[{now / (double)unit:F2}{name}/{total / (double)unit:F2}{name}]");
    }
}
