using KX.Manager;

namespace KX.Utility;

/// <summary>
/// The versions of the installed package, scripts and resources, and of those on the update server. Set by the updaters.
/// </summary>
public static class PVersion
{
    // ---- The package -----------------------------------------------------------------------------------------

    public static string? pkgBuildJob { get; private set; }

    public static string? pkgBuildVer { get; private set; }

    /// <summary>
    /// Whether the package has all bundles, and is updated by patches. A small package downloads the missing bundles during play.
    /// </summary>
    public static bool isBase { get; private set; }

    public static int clientVer { get; private set; }

    public static int scriptVer { get; private set; }

    /// <summary>
    /// The record of the installed version, as saved on the disk. If an update changes its build, <see cref="localBuildVer"/> follows at the next
    /// start.
    /// </summary>
    public static PkgVersion? localPkgVersion { get; private set; }

    public static string? localBuildVer { get; private set; }

    // ---- Scripts and resources -------------------------------------------------------------------------------

    public static string? luaBuildJob { get; private set; }

    public static string? luaBuildVer { get; private set; }

    public static string? luaEncoder { get; private set; }

    public static int luaVer { get; private set; }

    public static string? resBuildJob { get; private set; }

    public static string? resBuildVer { get; private set; }

    public static int resVer { get; private set; }

    public static int restempVer { get; private set; }

    // ---- On the server ---------------------------------------------------------------------------------------

    public static string? serverBuildVer { get; private set; }

    public static int serverResVer { get; private set; }

    public static int serverLuaVer { get; private set; }

    // ---- Initialization --------------------------------------------------------------------------------------

    public static void InitPkgVersion(PkgVersion ver) =>
        (pkgBuildJob, pkgBuildVer, clientVer, scriptVer, isBase) = (ver.buildJob, ver.buildVer, ver.clientVer, ver.scriptVer, ver.isBase);

    public static void InitLocalPkgVersion(PkgVersion ver) => (localPkgVersion, localBuildVer) = (ver, ver.buildVer);

    public static void InitLuaVersion(LuaVersion ver) =>
        (luaBuildJob, luaBuildVer, luaEncoder, luaVer) = (ver.buildJob, ver.buildVer, ver.luaEncoder, ver.luaVer);

    public static void InitResVersion(ResVersion ver) =>
        (resBuildJob, resBuildVer, resVer, restempVer) = (ver.buildJob, ver.buildVer, ver.resVer, ver.restempVer);

    public static void InitServerPkgVersion(string ver) => serverBuildVer = ver;

    public static void InitServerResVersion(int ver) => serverResVer = ver;

    public static void InitServerLuaVersion(int ver) => serverLuaVer = ver;
}
