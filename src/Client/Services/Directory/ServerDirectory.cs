using KX.Core;
using KX.Manager;

namespace VantkitVelmora;

/// <summary>The servers that the player may choose from, as they were listed after the log-in.</summary>
internal static class ServerDirectory
{
    static ServerDirectory() => Facade.Over += Clear;

    /// <summary>The servers, by the category they stand in.</summary>
    public static Dictionary<int, List<VantkitServerleft>> Servers { get; set; } = [];

    /// <summary>The categories, by their number.</summary>
    public static Dictionary<int, VantkitServernode> Categories { get; set; } = [];

    public static void Clear()
    {
        Servers.Clear();
        Categories.Clear();
    }
}
