namespace Framework;

/// <summary>A shared temporary list for each element type, which saves allocating one.</summary>
public static class Temp<T>
{
    private static readonly List<T> shared = [];

    /// <summary>The shared list. Each access empties it, so finish with it before anything else requests it.</summary>
    public static List<T> list
    {
        get
        {
            shared.Clear();
            return shared;
        }
    }
}
