namespace KX.Manager;

/// <summary>The naming scheme and folders of this game's bundles.</summary>
[Exposed]
public class ResourcesManagerHandler : IResourcesManagerHandler
{
    public const string bundleSurgelManifast = "firstbundles/bundles";
    public const string exResFolder = "ex";

    private string? patchList;
    private string? patchFolder;

    [Exposed]
    public ResourcesManagerHandler()
    {
    }

    /// <summary>Whether bundles in <see cref="patchedBundleRoot"/> precede all others. Set in the profiler mode, which has no updater.</summary>
    internal bool PrefersPatchedBundles { get; init; }

    /// <summary>The folders of downloaded bundles, in the order in which they are searched.</summary>
    public IReadOnlyList<IBundleFolder> downloads { get; set; } = [];

    [Exposed] public string resourcesRoot => "Assets/Res/";

    [Exposed] public string tempResourcesRoot => "Assets/Res/";

    [Exposed] public string bundleFileExt => ".bundle";

    [Exposed] public string bundleManifast => "bundles";

    [Exposed] public string patchInfoPath => patchList ??= $"{Folders.Lasting}/patch_info.json";

    [Exposed] public string patchedBundleRoot => patchFolder ??= $"{Folders.Lasting}/{bundleManifast}/";

    [Exposed] public string exBundleRoot => $"{Folders.Lasting}/{exResFolder}/{bundleManifast}";

    // ---- Files -----------------------------------------------------------------------------------------------

    [Exposed]
    public string GetBundlePath(string bundleName, out bool fromSmall)
    {
        fromSmall = false;
        if (PrefersPatchedBundles && FindPatched(bundleName) is { } patched) return patched;
        foreach (var folder in downloads)
        {
            if (!folder.TryFind(bundleName, out string? downloaded)) continue;
            fromSmall = true;
            return downloaded;
        }

        return PathIn($"{Folders.Packaged}/{bundleManifast}", bundleName);
    }

    private string? FindPatched(string bundleName) => PathIn(patchedBundleRoot, bundleName) is var path && File.Exists(path) ? path : null;

    /// <summary>
    /// Returns the path of a bundle in a folder; empty for a name that leads out of the folder, since the names come from scripts and content.
    /// </summary>
    private static string PathIn(string folder, string bundleName) => SafePath.TryCombine(folder, bundleName, out string? path) ? path : "";

    // ---- Names -----------------------------------------------------------------------------------------------

    /// <summary>Returns the path of a level's scene: "Level/valley/valley#night.scene" for "valley#night", a variant of "valley".</summary>
    [Exposed]
    public string GetLevelBundleName(string levelName)
    {
        int mark = levelName.IndexOf('#');
        return $"Level/{(mark < 0 ? levelName : levelName[..mark])}/{levelName}.scene";
    }

    [Exposed] public string GetPanelBundleName(string panelName) => $"GUI/prefabs/{panelName}.prefab";

    [Exposed] public string GetUIAtlasBundleName(string atlasName) => $"GUI/atlas/{atlasName}";

    [Exposed] public string GetResourcesAssetPath(string bundleName) => resourcesRoot + bundleName.Replace(bundleFileExt, "");

    [Exposed] public string GetTempResourcesAssetPath(string bundleName) => tempResourcesRoot + bundleName.Replace(bundleFileExt, "");
}
