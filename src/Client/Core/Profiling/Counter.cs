namespace KX.Utility;

/// <summary>Counters for temporary use while debugging, by category and name. The developers' window shows them.</summary>
public static class Counter
{
    public static readonly Dictionary<string, Dictionary<string, int>> counts = [];
}
