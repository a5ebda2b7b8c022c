namespace KX.Manager;

/// <summary>The version of the installed resources, and the patches that were installed or preloaded so far.</summary>
public class ResVersion
{
    public string? buildJob;
    public string? buildVer;
    public int resVer;
    public int restempVer;
    public bool buildResTemp;
    public List<ResPatchInfo> patchList = [];

    /// <summary>The files that patches have installed before the login, by path.</summary>
    public Dictionary<string, ResFilesInfo> patchFiles = [];

    /// <summary>The files that patches have installed during play, by path.</summary>
    public Dictionary<string, ResFilesInfo> exFiles = [];
}
