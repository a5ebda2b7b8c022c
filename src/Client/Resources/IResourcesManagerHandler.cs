namespace KX.Manager;

/// <summary>Knows how bundles are named and where they lie.</summary>
[Exposed]
public interface IResourcesManagerHandler
{
    IReadOnlyList<IBundleFolder> downloads { get; set; }

    [Exposed] string resourcesRoot { get; }

    [Exposed] string tempResourcesRoot { get; }

    [Exposed] string bundleFileExt { get; }

    /// <summary>The folder of the bundles, and the name of the list among them.</summary>
    [Exposed] string bundleManifast { get; }

    [Exposed] string patchedBundleRoot { get; }

    [Exposed] string exBundleRoot { get; }

    /// <summary>The file of a bundle: the newest that was downloaded, or the one that came with the game.</summary>
    /// <param name="fromSmall">Whether it was downloaded.</param>
    [Exposed] string GetBundlePath(string bundleName, out bool fromSmall);

    [Exposed] string GetLevelBundleName(string levelName);

    [Exposed] string GetPanelBundleName(string panelName);

    [Exposed] string GetUIAtlasBundleName(string atlasName);

    [Exposed] string GetResourcesAssetPath(string bundleName);

    [Exposed] string GetTempResourcesAssetPath(string bundleName);
}
