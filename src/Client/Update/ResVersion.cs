namespace KX.Manager;

/// <summary>Which set of resources is installed.</summary>
public class ResVersion
{
    public string? buildJob;
    public string? buildVer;
    public int resVer;
    public int restempVer;
    public bool buildResTemp;
}
