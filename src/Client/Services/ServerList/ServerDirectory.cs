using KX.Core;
using KX.Manager;

namespace VantkitVelmora;

/// <summary>The game servers that the player can choose from, as listed after the login.</summary>
internal static class ServerDirectory
{
    static ServerDirectory() => Facade.Over += Clear;

    /// <summary>The servers, by the id of their category.</summary>
    public static Dictionary<int, List<VantkitServerleft>> Servers { get; set; } = [];

    /// <summary>The categories of game servers, by their id.</summary>
    public static Dictionary<int, VantkitServernode> Categories { get; set; } = [];

    public static void Clear()
    {
        Servers.Clear();
        Categories.Clear();
    }
}
