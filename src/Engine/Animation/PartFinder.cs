namespace Engine.Animation;

/// <summary>Finds the parts of figures by the names that clips and masks use.</summary>
internal static class PartFinder
{
    /// <summary>The first part, depth first, to which the names lead: "Head" finds a head however deep it lies. No name is the figure itself.</summary>
    public static Transform? Find(Transform root, string path)
    {
        if (path.Length == 0) return root;
        if (root.Find(path) is { } direct) return direct;
        for (int i = 0; i < root.ChildCount; i++)
            if (Find(root.GetChild(i), path) is { } found) return found;
        return null;
    }
}
