namespace KX.Manager;

/// <summary>Knows all plates with names.</summary>
public static class TopLogoDepthSort
{
    private static readonly List<TopLogo> topLogoList = [];

    /// <summary>The plates in the order in which they came.</summary>
    public static IReadOnlyList<TopLogo> All => topLogoList;

    /// <summary>Shows a plate from now on.</summary>
    public static void RegisterTopLogo(TopLogo plate)
    {
        plate.GameObject.SetActive(true);
        topLogoList.Add(plate);
    }

    public static void UnregisterTopLogo(TopLogo plate) => topLogoList.Remove(plate);
}
