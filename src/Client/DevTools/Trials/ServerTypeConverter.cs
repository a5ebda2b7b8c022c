using KX.Utility;

namespace KX.DevTools;

/// <summary>Gives the server's number for the marks that a cell of a map has together.</summary>
[Exposed]
public static class ServerTypeConverter
{
    private static readonly (string Name, int Bit)[] marks = [("空", 2), ("阻挡", 4), ("安全", 8), ("出生", 16)];

    /// <summary>From the marks to the number. Safe cells where somebody comes in have one of their own.</summary>
    private static readonly Dictionary<int, int> convertMap = new() { [0] = 0, [2] = 1, [4] = 2, [8] = 3, [16] = 4, [8 | 16] = 32 };

    /// <summary>False when the server knows no such cell.</summary>
    [Exposed]
    public static bool Convert2ServerType(int clientCode, out int serverCode)
    {
        int known = FilterServerUseType(clientCode);
        if (convertMap.TryGetValue(known, out serverCode)) return true;
        GameLog.LogError($"未定义组合类型：{GetServerCombineNames(known)}");
        return false;
    }

    /// <summary>Leaves out the marks that only the client knows.</summary>
    [Exposed] public static int FilterServerUseType(int clientCode) => clientCode & marks.Sum(static mark => mark.Bit);

    [Exposed]
    public static string GetServerCombineNames(int serverType) =>
        string.Concat(marks.Where(mark => (serverType & mark.Bit) != 0).Select(static mark => $"{mark.Name}\t"));
}
