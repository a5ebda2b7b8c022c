namespace KX.Utility;

/// <summary>Maps strings to ids, so that names which are looked up often can be passed as numbers.</summary>
[Exposed]
public static class StringPool
{
    private static readonly List<string> pool = [];
    private static readonly Dictionary<string, int> string2ID = [];

    /// <summary>Returns the id of a string. It is assigned on the first call and valid until the program ends.</summary>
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
