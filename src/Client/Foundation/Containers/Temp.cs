namespace Framework;

/// <summary>One list for each type of element, for collecting something without making a list.</summary>
public static class Temp<T>
{
    private static readonly List<T> shared = [];

    /// <summary>Always the same list, emptied: be done with it before anybody asks for it again.</summary>
    public static List<T> list
    {
        get
        {
            shared.Clear();
            return shared;
        }
    }
}
