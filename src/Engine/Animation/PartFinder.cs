namespace Engine.Animation;

/// <summary>Finds parts of a figure by the paths that clips and masks use.</summary>
internal static class PartFinder
{
    /// <summary>
    /// Returns a part by its path, "Head" or "Camera/Lens". Searches directly below the figure first, then in the same way below each child. An empty
    /// path is the figure itself.
    /// </summary>
    public static Transform? Find(Transform root, string path)
    {
        if (path.Length == 0) return root;
        if (root.Find(path) is { } direct) return direct;
        for (int i = 0; i < root.ChildCount; i++)
            if (Find(root.GetChild(i), path) is { } found) return found;
        return null;
    }
}
