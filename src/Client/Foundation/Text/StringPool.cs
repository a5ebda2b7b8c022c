namespace KX.Utility;

/// <summary>Gives texts numbers, so that names which are looked up all the time can travel as numbers.</summary>
[Exposed]
public static class StringPool
{
    private static readonly List<string> pool = [];
    private static readonly Dictionary<string, int> string2ID = [];

    /// <summary>The number of a text, given out when it is first asked for and valid for the whole run.</summary>
    [Exposed]
    public static int ToID(string str)
    {
        if (string2ID.TryGetValue(str, out int id)) return id;
        string2ID.Add(str, pool.Count);
        pool.Add(str);
        return pool.Count - 1;
    }

    [Exposed] public static string Get(int id) => pool[id];
}
