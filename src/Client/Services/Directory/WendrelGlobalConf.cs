using KX.Core;

namespace VantkitVelmora;

/// <summary>How the directory of servers is asked.</summary>
public static class WendrelGlobalConf
{
    static WendrelGlobalConf() => Facade.Over += static () => (TreeId, IsReleased) = (1, false);

    public static bool EnableManualUpdate { get; set; } = true;

    public static int MaxIdleTime { get; set; } = 3;

    /// <summary>The tree with the servers of this build.</summary>
    public static int TreeId { get; set; } = 1;

    public static int LeafId { get; set; } = 7;

    /// <summary>Ask the directory of the released game, and not the one for what is tried out before.</summary>
    internal static bool IsReleased { get; set; }
}
