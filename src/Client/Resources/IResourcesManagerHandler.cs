namespace KX.Manager;

/// <summary>Maps levels, panels and atlases to the names of their bundles, and bundle names to files.</summary>
[Exposed]
public interface IResourcesManagerHandler
{
    IReadOnlyList<IBundleFolder> downloads { get; set; }

    [Exposed] string resourcesRoot { get; }

    [Exposed] string tempResourcesRoot { get; }

    [Exposed] string bundleFileExt { get; }

    /// <summary>The name of the folder of the bundles, and of the manifest bundle in it.</summary>
    [Exposed] string bundleManifast { get; }

    [Exposed] string patchedBundleRoot { get; }

    [Exposed] string exBundleRoot { get; }

    /// <summary>Returns the path of a bundle's file: in the first folder of <see cref="downloads"/> that has it, otherwise in the package.</summary>
    /// <param name="fromSmall">Whether the file is in one of the <see cref="downloads"/>.</param>
    [Exposed] string GetBundlePath(string bundleName, out bool fromSmall);

    [Exposed] string GetLevelBundleName(string levelName);

    [Exposed] string GetPanelBundleName(string panelName);

    [Exposed] string GetUIAtlasBundleName(string atlasName);

    [Exposed] string GetResourcesAssetPath(string bundleName);

    [Exposed] string GetTempResourcesAssetPath(string bundleName);
}
