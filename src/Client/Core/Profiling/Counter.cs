namespace KX.Utility;

/// <summary>Debug counters by category and name, which the developers' window shows.</summary>
public static class Counter
{
    public static readonly Dictionary<string, Dictionary<string, int>> counts = [];
}
