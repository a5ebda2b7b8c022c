namespace KX.Manager;

/// <summary>Which build of the package is installed.</summary>
public class PkgVersion
{
    public string? buildJob;
    public string? buildVer;
    public int scriptVer;
    public int clientVer;
    public int cfgVer;
    public int msgVer;
    public string? patchPath;
    public string? flag;
    public string? bundleEncode;

    /// <summary>The package has all bundles, and takes patches. Any other fetches the rest during play.</summary>
    public bool isBase;

    public string? oldBuildVer;
}
