using System.Collections;
using System.IO.Compression;
using System.Text.Json;
using KX.Core;
using KX.Utility;
using Velmora.Manager;

namespace KX.Manager;

/// <summary>
/// Detects that another package was installed since the last run. Then discards the record of the installed resources, so that
/// <see cref="ResourcesUpdater"/> begins with those of the new package.
/// </summary>
[Exposed]
public class PackageUpdater(IUpdaterHandler updaterHandler, UpdaterUIModel updaterModel) : Updater(updaterHandler, updaterModel)
{
    /// <summary>The instance that the running program uses.</summary>
    public static PackageUpdater instance { get; set; } = null!;

    public PkgVersion? pkgVer { get; private set; }

    /// <summary>
    /// Whether this package was installed since the last run, or the server has another build than the installed one. Only stored.
    /// </summary>
    public bool checkServerBuildVersionIsNew { get; private set; }

    public IEnumerator Initialize(PkgVersion pkgVer)
    {
        Reset();
        this.pkgVer = pkgVer;
        PVersion.InitPkgVersion(pkgVer);
        GameLog.Log(
            $"5.PUtil.isBase:{pkgVer.isBase},buildJob:{pkgVer.buildJob},buildVer:{pkgVer.buildVer},clientVer:{pkgVer.clientVer},scriptVer:{pkgVer.scriptVer},"
            + $"cfgVer:{pkgVer.cfgVer},msgVer:{pkgVer.msgVer},patchPath:{pkgVer.patchPath},flag:{pkgVer.flag},bundleEncode:{pkgVer.bundleEncode}");
        // Also when updates are disabled: resources that were downloaded for another package must not override those of this one.
        CompareWithLastRun(pkgVer);
        if (updaterHandler.enableUpdater) updaterHandler.InitPackageVersion();
        yield break;
    }

    public void Reset() => pkgVer = null;

    /// <summary>Whether the update server offers a newer version of the program.</summary>
    public static bool HasNewApk()
    {
        string offered = UpdaterHandler.UpdaterConfig.Current.apkVersion;
        Log.Info($"remoteVerArray.len={offered.Split('.').Length}PUtil.apkVersion={offered}");
        Log.Info($"localVerArray.len={Application.Version.Split('.').Length}PUtil.myApkVersion={Application.Version}");
        return PkgVersion.IsOlder(Application.Version, offered);
    }

    /// <summary>
    /// Opens the web page of the newer package, in the app store or else on the publisher's site. An address that is not http or https is only
    /// logged.
    /// </summary>
    [Exposed]
    public static void OpenShop()
    {
        var config = UpdaterHandler.UpdaterConfig.Current;
        string address = config.appStoreUrl.Length > 0 ? config.appStoreUrl : config.apkDownloadUrl;
        if (address.StartsWith("https://", StringComparison.OrdinalIgnoreCase) || address.StartsWith("http://", StringComparison.OrdinalIgnoreCase)) Application.OpenAddress(address);
        else GameLog.LogError($"The download address of the new package is not a web address: {address}");
    }

    /// <summary>Extracts a ZIP archive into a folder, and overwrites existing files. Always returns true: errors are exceptions.</summary>
    public static bool ExtractZipFile(string file, string path) => ExtractZipMemory(File.ReadAllBytes(file), path);

    public static bool ExtractZipMemory(byte[] bytes, string path)
    {
        ZipFile.ExtractToDirectory(new MemoryStream(bytes), path, overwriteFiles: true);
        return true;
    }

    /// <summary>
    /// Compares the package with that of the last run, and sets <see cref="checkServerBuildVersionIsNew"/>. Discards the record of the installed
    /// resources if the package is another one.
    /// </summary>
    /// <remarks>The scripts are replaced by <see cref="LuaUpdater"/>.</remarks>
    private void CompareWithLastRun(PkgVersion package)
    {
        string file = updaterHandler.pkgVerFile;
        var local = ReadLastRun(file);
        bool isNew = local is null || local.oldBuildVer != package.buildVer;
        if (local is null || isNew)
        {
            local = UpdateJson.Read<PkgVersion>(UpdateJson.Write(package));
            local.oldBuildVer = package.buildVer;
            File.Delete(updaterHandler.resInfoFile);
            if (package.isBase) TargetResourcesUpdater.Instance.ResetNewVersionState();
            // Saved last: if the program ends before, the next run repeats these steps.
            UpdateJson.Save(file, local);
        }

        PVersion.InitLocalPkgVersion(local);
        checkServerBuildVersionIsNew = isNew || (!string.IsNullOrEmpty(PVersion.serverBuildVer) && PVersion.serverBuildVer != PVersion.localBuildVer);
        GameLog.Log($"The server has build {PVersion.serverBuildVer}, this is {PVersion.localBuildVer}, and it was {(isNew ? "" : "not ")}installed since the last run.");
    }

    /// <summary>Reads the version record of the last run. Null when it is missing, or when it is damaged, which is reported to the player.</summary>
    private PkgVersion? ReadLastRun(string file)
    {
        if (!File.Exists(file)) return null;
        try
        {
            return UpdateJson.Read<PkgVersion>(File.ReadAllText(file));
        }
        catch (JsonException exception)
        {
            updaterModel.ReportError(UpdaterErrorType.ParseException, file, exception.Message);
            return null;
        }
    }
}
