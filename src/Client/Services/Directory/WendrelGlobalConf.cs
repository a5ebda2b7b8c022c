namespace VantkitVelmora;

/// <summary>How the directory of servers is asked.</summary>
public static class WendrelGlobalConf
{
    public static bool EnableManualUpdate { get; set; } = true;

    public static int MaxIdleTime { get; set; } = 3;

    /// <summary>The tree with the servers of this build.</summary>
    public static int TreeId { get; set; } = 1;

    public static int LeafId { get; set; } = 7;
}
