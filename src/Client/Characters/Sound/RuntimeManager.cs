using System.Collections;
using Engine.Assets;
using Engine.Audio;
using KX.Core;

namespace KX.Manager;

/// <summary>Loads the game's sound bank.</summary>
public static class RuntimeManager
{
    private const string BankBundle = "sounds/valley.asset.bundle", Bank = "valley";

    public static IEnumerator LoadABBanks()
    {
        var opening = AssetStore.OpenBundleAsync(Facade.GetManager<ResourcesManager>().GetBundlePath(BankBundle));
        yield return opening;
        if (opening.Result.OrNull() is not { } bundle) yield break;

        var loading = bundle.LoadAsync(Bank, typeof(SoundBank));
        yield return loading;
        if (loading.Result is SoundBank bank) Sounds.Add(bank);

        // The sounds stay for as long as the game runs; the file need not.
        bundle.Unload(withAssets: false);
    }
}
