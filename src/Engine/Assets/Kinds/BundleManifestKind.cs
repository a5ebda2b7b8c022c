/*
 * Stores the manifest as a count of bundles, then for each its name, a count and the names of its
 * dependencies. Decode and Encode must keep the same order.
 */
namespace Engine.Assets.Kinds;

/// <summary>The asset type of the <see cref="BundleManifest"/>.</summary>
internal sealed class BundleManifestKind : AssetKind<BundleManifest>
{
    public override string Name => "manifest";

    protected override BundleManifest Decode(AssetData data)
    {
        // Bundle names are looked up without regard to case.
        var dependencies = new Dictionary<string, string[]>(StringComparer.OrdinalIgnoreCase);
        for (int left = data.Reader.ReadLength(); left > 0; left--)
        {
            string bundle = data.Reader.ReadText();
            // ReadLength rejects counts above the remaining bytes, so damaged data can't cause a
            // huge allocation here.
            string[] needed = new string[data.Reader.ReadLength()];
            for (int i = 0; i < needed.Length; i++) needed[i] = data.Reader.ReadText();
            // If a name occurs twice, the later entry wins.
            dependencies[bundle] = needed;
        }

        return new BundleManifest(dependencies);
    }

    protected override void Encode(BundleManifest manifest, AssetWriter to)
    {
        to.Data.WriteCount(manifest.BundleNames.Count);
        foreach (string bundle in manifest.BundleNames)
        {
            to.Data.WriteText(bundle);
            string[] needed = manifest.DependenciesOf(bundle);
            to.Data.WriteCount(needed.Length);
            foreach (string other in needed) to.Data.WriteText(other);
        }
    }
}
