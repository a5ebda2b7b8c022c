namespace KX.Utility;

/// <summary>Named counts, by category, for developers to look at.</summary>
public static class Counter
{
    public static readonly Dictionary<string, Dictionary<string, int>> counts = [];
}
