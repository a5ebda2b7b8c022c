using KX.Utility;

namespace KX.DevTools;

/// <summary>Converts the flags of a map cell to the cell type of the server.</summary>
[Exposed]
public static class ServerTypeConverter
{
    private static readonly (string Name, int Bit)[] marks = [("空", 2), ("阻挡", 4), ("安全", 8), ("出生", 16)];

    /// <summary>The server's cell type for each valid combination of flags. Only "safe" and "spawn point" can be combined.</summary>
    private static readonly Dictionary<int, int> convertMap = new() { [0] = 0, [2] = 1, [4] = 2, [8] = 3, [16] = 4, [8 | 16] = 32 };

    /// <summary>Converts the flags of a map cell. Returns false, with an error in the log, when the server has no type for the combination.</summary>
    /// <param name="serverCode">Receives the server's cell type.</param>
    [Exposed]
    public static bool Convert2ServerType(int clientCode, out int serverCode)
    {
        int known = FilterServerUseType(clientCode);
        if (convertMap.TryGetValue(known, out serverCode)) return true;
        GameLog.LogError($"未定义组合类型：{GetServerCombineNames(known)}");
        return false;
    }

    /// <summary>Returns those flags of a map cell that the server uses.</summary>
    [Exposed] public static int FilterServerUseType(int clientCode) => clientCode & marks.Sum(static mark => mark.Bit);

    [Exposed]
    public static string GetServerCombineNames(int serverType) =>
        string.Concat(marks.Where(mark => (serverType & mark.Bit) != 0).Select(static mark => $"{mark.Name}\t"));
}
