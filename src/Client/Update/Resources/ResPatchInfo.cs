namespace KX.Manager;

/// <summary>A patch of the resources, as listed by the server.</summary>
[Exposed]
public class ResPatchInfo
{
    [Exposed] public string? buildJob;

    /// <summary>The id of the patch, which is also the name of its folder, on the disk and on the server.</summary>
    [Exposed] public string? buildVer;

    /// <summary>Bytes that are still to be downloaded.</summary>
    [Exposed] public double size;

    /// <summary>The digest of the patch's file list, which in turn has the digests of the files. A patch without it can't be downloaded.</summary>
    public string? md5;

    [Exposed] public int resVer;
    public int restempVer;
    public bool buildResTemp;
    [Exposed] public PatchType patchType;
    [Exposed] public PatchUpdateType updateType = PatchUpdateType.Slience;
}

/// <summary>The time at which a patch is installed.</summary>
[Exposed]
public enum PatchType
{
    /// <summary>Not a patch, but the missing and outdated bundles of a small package.</summary>
    None = 0,

    /// <summary>Installed before the player can log in.</summary>
    Base = 1,

    /// <summary>Installed during play.</summary>
    Ex = 2,

    /// <summary>Installed after the patch is released. Until then it is only preloaded.</summary>
    Pre = 3,
}

/// <summary>Whether the player may decline to download a patch. Only <see cref="Confirm"/> allows it.</summary>
[Exposed]
public enum PatchUpdateType
{
    Confirm = 1,
    Slience = 2,
    Force = 3,
}
