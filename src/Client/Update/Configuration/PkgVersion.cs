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

    /// <summary>The package is whole, and does not build on the one before it.</summary>
    public bool isBase;

    public string? oldBuildVer;
}
