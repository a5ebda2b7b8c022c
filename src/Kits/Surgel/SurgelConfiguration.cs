using System.Text.Json.Nodes;
using QuivMobile;

namespace Nimbrel.Surgel;

/// <summary>The configuration of the publisher's patch core (<see cref="IQuivLibrary"/>) for one type of update.</summary>
/// <param name="Number">The patch core's number for the type of update.</param>
/// <param name="Section">The name of the section with the settings for this type.</param>
/// <param name="Running">The type that the kit reports while the update runs.</param>
/// <param name="CheckType">The patch core's number for the method of comparing installed files; 0 for no comparison.</param>
/// <param name="ExtractType">For updates that only unpack files from the package: the patch core's number for which ones. Otherwise 0.</param>
internal sealed record SurgelConfiguration(int Number, string Section, UpdateType Running, int CheckType = 0, int ExtractType = 0)
{
    private const string Program = "basic_diffupdata", Source = "full_diff", Check = "filelist_check";

    public static SurgelConfiguration? For(UpdateInitType type, bool isGray) => type switch
    {
        UpdateInitType.OnlyProgram or UpdateInitType.Normal => new(isGray ? 22 : 20, Program, UpdateType.Program),
        UpdateInitType.OnlySource => new(isGray ? 23 : 21, Source, UpdateType.Source),
        UpdateInitType.SourceCheckAndSync => new(19, Check, UpdateType.SourceCheckAndSync, CheckType: 1),
        UpdateInitType.SourceCheckAndSync_Optimize_Part => new(19, Check, UpdateType.Only_FirstExtract_Part, CheckType: 2),
        UpdateInitType.SourceCheckAndSync_Optimize_Full => new(19, Check, UpdateType.Only_FirstExtract_Part, CheckType: 3),
        UpdateInitType.SourceCheckAndSync_Optimize_Full_Scatter => new(19, Check, UpdateType.Only_FirstExtract_Part, CheckType: 4),
        UpdateInitType.Only_FirstExtract_All => new(21, Source, UpdateType.Only_FirstExtract_Part, ExtractType: 1),
        UpdateInitType.Only_FirstExtract_Part => new(21, Source, UpdateType.Only_FirstExtract_Part, ExtractType: 2),
        UpdateInitType.Only_FirstExtract_Fix => new(21, Source, UpdateType.Only_FirstExtract_Fix, ExtractType: 3),
        _ => null,
    };

    /// <summary>
    /// Returns the configuration of the publisher's patch core (<see cref="IQuivLibrary"/>) for an update, as JSON in ASCII: other characters in
    /// paths are escaped.
    /// </summary>
    /// <param name="needsFirstExtract">Whether the resources in the package still have to be unpacked.</param>
    public byte[] Write(UpdateInitInfo info, SurgelDateInterface data, bool needsFirstExtract)
    {
        var config = new JsonObject
        {
            ["m_update_type"] = Number,
            ["log_debug"] = Nimbrel.LogLevel == LogPriority.Info,
            ["log_error"] = Nimbrel.LogLevel is LogPriority.Info or LogPriority.Error,
            ["log_save_path"] = data.GetUpdateTempPath(),
            ["need_down_size"] = true,
            ["corvale_path"] = data.GetUpdateCorvalePath(),
            ["basic_version"] = DescribeVersion(info, data),
        };
        if (needsFirstExtract || ExtractType > 0) config["first_extract"] = DescribeExtract(info, data);
        config[Section] = DescribeSection(info, data);
        return System.Text.Encoding.ASCII.GetBytes(config.ToJsonString());
    }

    private JsonObject DescribeVersion(UpdateInitInfo info, SurgelDateInterface data)
    {
        var version = new JsonObject
        {
            ["m_server_url_list"] = new JsonArray(info.gameUpdateUrl),
            ["nimbrel_service_id"] = info.updateChannelId,
            ["m_cur_app_version_str"] = data.GetCurrentProgramVersion(),
            ["nimbrel_user_id"] = info.userId,
            ["nimbrel_world_id"] = info.worldId,
        };
        if (Section != Program) version["m_cur_src_version_str"] = data.GetCurrentSourceVersion();
        if (Section != Check) version["m_version_url_list"] = new JsonArray(info.versionUrl);
        if (CheckType > 1 || ExtractType > 0) return version;
        version["m_u32GetChannelConfig"] = info.getChannelConfig;
        version["m_u32GetRegionid"] = info.getRegionid;
        return version;
    }

    private JsonObject DescribeExtract(UpdateInitInfo info, SurgelDateInterface data)
    {
        string folder = data.GetUpdateSourceSavePath();
        var extract = new JsonObject
        {
            ["m_ifs_extract_path"] = folder,
            ["m_ifs_res_save_path"] = folder,
            ["filelist"] = new JsonArray(new JsonObject { ["filepath"] = PackagedSource(), ["filename"] = "first_source.ifs" }),
        };
        if (ExtractType == 0) return extract;
        extract["m_append_source_action"] = false;
        extract["m_extract_type"] = ExtractType;
        if (ExtractType == 2) extract["m_need_extract_dir_list"] = ListOf(info.mNeedExtractList);
        return extract;
    }

    private JsonObject DescribeSection(UpdateInitInfo info, SurgelDateInterface data)
    {
        if (Section == Program)
        {
            return new JsonObject
            {
                ["m_diff_config_save_path"] = data.GetUpdateTempPath(),
                ["m_diff_temp_path"] = data.GetUpdateTempPath(),
                ["m_nMaxDownloadSpeed"] = 10_240_000,
                ["m_apk_abspath"] = IQuivLibrary.Installed?.GetApkAbsPath(),
            };
        }

        var section = new JsonObject { ["m_ifs_save_path"] = data.GetUpdateSourceSavePath(), ["m_file_extract_path"] = data.GetUpdateSourceSavePath() };
        if (ExtractType > 0) return section;
        section["enable_ios_bgdownload"] = info.mEnableIOSBgDownload;
        if (Section == Source) section["UseDiffFlist"] = info.mCreateDiffFilelist;
        else section["m_filelist_check_type"] = CheckType;
        if (CheckType > 1) section["m_app_ifs_path"] = PackagedSource();
        if (CheckType == 2) section["m_need_extract_dir_list"] = ListOf(info.mNeedExtractList);
        return section;
    }

    private static string? PackagedSource() => IQuivLibrary.Installed?.GetApkAbsPath() is { } package and not "error" ? $"apk://{package}?assets/first_source.png" : null;

    private static JsonArray ListOf(string folders) => [.. folders.Split([',', ';', '|', ' '], StringSplitOptions.RemoveEmptyEntries)];
}
