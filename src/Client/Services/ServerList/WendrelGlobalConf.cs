using KX.Core;

namespace VantkitVelmora;

/// <summary>The settings for queries of the game server directory.</summary>
public static class WendrelGlobalConf
{
    static WendrelGlobalConf() => Facade.Over += static () => (TreeId, IsReleased) = (1, false);

    public static bool EnableManualUpdate { get; set; } = true;

    public static int MaxIdleTime { get; set; } = 3;

    /// <summary>The id of the directory tree that has the servers of this build.</summary>
    public static int TreeId { get; set; } = 1;

    public static int LeafId { get; set; } = 7;

    /// <summary>Whether to use the directory of the released game, and not the one for test versions.</summary>
    internal static bool IsReleased { get; set; }
}
