namespace KX.Manager;

/// <summary>One patch in the server's list: a build with the resources that it changes.</summary>
public class ResPatchInfo
{
    public string? buildJob;

    /// <summary>Names the patch, and its folders here and on the server.</summary>
    public string? buildVer;

    /// <summary>Bytes that are still to come.</summary>
    public double size;

    public string? md5;
    public int resVer;
    public int restempVer;
    public bool buildResTemp;
    public PatchType patchType;
    public PatchUpdateType updateType;
}

/// <summary>When a patch is needed.</summary>
public enum PatchType
{
    /// <summary>Before the player can log in.</summary>
    Base = 1,

    /// <summary>At some time during play.</summary>
    Ex = 2,

    /// <summary>Not before its release; it is only downloaded ahead.</summary>
    Pre = 3,
}

/// <summary>Whether the player is asked before a patch is downloaded.</summary>
public enum PatchUpdateType
{
    Confirm = 1,
    Slience = 2,
    Force = 3,
}
