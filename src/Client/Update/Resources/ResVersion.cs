namespace KX.Manager;

/// <summary>Which resources are installed, with all patches that were applied so far.</summary>
public class ResVersion
{
    public string? buildJob;
    public string? buildVer;
    public int resVer;
    public int restempVer;
    public bool buildResTemp;
    public List<ResPatchInfo> patchList = [];

    /// <summary>What the patches have placed, by path: those before the login, and those during play.</summary>
    public Dictionary<string, ResFilesInfo> patchFiles = [];
    public Dictionary<string, ResFilesInfo> exFiles = [];
}
