namespace KX.Utility;

/// <summary>Named debug counters, by category.</summary>
public static class Counter
{
    public static readonly Dictionary<string, Dictionary<string, int>> counts = [];
}
