namespace KX.Utility;

/// <summary>Gives texts numbers, so that names which are looked up all the time can travel as numbers.</summary>
[Exposed]
public static class StringPool
{
    private static readonly List<string> m_Pool = [];
    private static readonly Dictionary<string, int> m_String2ID = [];

    /// <summary>The number of a text, given out when it is first asked for and valid for the whole run.</summary>
    [Exposed]
    public static int ToID(string str)
    {
        if (m_String2ID.TryGetValue(str, out int id)) return id;
        m_String2ID.Add(str, m_Pool.Count);
        m_Pool.Add(str);
        return m_Pool.Count - 1;
    }

    [Exposed] public static string Get(int id) => m_Pool[id];
}
