/*
 * Gets all shader variant collections of a bundle in one step once it is open, then warms them up
 * by index. The base class waits for the bundle and handles its errors; asset stays null even on
 * success.
 */
using Engine.Graphics;
using KX.Utility;

namespace KX.Manager;

/// <summary>A request that warms up the shader variants of a bundle, one collection per frame.</summary>
[Exposed]
[method: Exposed]
public class VariantsCollectionsRequest(BundleRequest bundleRequest) : AssetRequest(bundleRequest, "")
{
    private readonly List<ShaderVariants> allSVC = [];
    private int curWarmUpIndex;

    [Exposed]
    public override float progress => state switch
    {
        RequestState.ProcessingAsset => 0.3f + (0.7f * ProcessProgress),
        RequestState.LoadingAsset => 0.3f * (bundleRequest?.progress ?? 0),
        _ => base.progress,
    };

    /// <summary>
    /// An empty list counts as complete, which avoids 0 / 0. With one of four collections handled,
    /// progress is 0.3 + 0.7 * 0.25 = 0.475.
    /// </summary>
    protected override float ProcessProgress => allSVC.Count == 0 ? 1 : curWarmUpIndex / (float)allSVC.Count;

    public override void LoadAssetFromAssetBundle()
    {
        if (bundleRequest?.assetBundle is not { } bundle)
        {
            Fail("");
            return;
        }

        allSVC.Clear();
        bundle.LoadAll(allSVC);
        curWarmUpIndex = 0;
        HasBundle = true;
    }

    public override void UpdateProcessAsset()
    {
        // Success comes one update after the last collection. The index advances before the
        // warm-up, so a collection that throws is passed over, not retried.
        if (curWarmUpIndex == allSVC.Count)
        {
            Succeed();
            return;
        }

        // Emulators render instanced draws badly, if at all.
        var list = allSVC[curWarmUpIndex++];
        if (!list.IsWarm && !(list.Name.Contains("_Instancing") && DeviceInfo.IsSimulator())) list.WarmUp();
    }
}
