namespace KX.Manager;

/// <summary>The publishers' build variants. The values are stored and sent.</summary>
[Exposed]
public enum PlatformEnum
{
    KORRITH = 1,
    PL = 2,
    QUENTA = 3,
    OMBREL = 4,

    /// <summary>A build whose players log in through the account kit.</summary>
    VANTKIT = 8,

    QUENTATEST = 9999,
}
