using System.Collections;
using Engine.Audio;
using KX.Core;

namespace KX.Manager;

/// <summary>Loads the sounds that the game needs from its start on.</summary>
public static class RuntimeManager
{
    private const string Bank = "sounds/valley.asset";

    public static IEnumerator LoadABBanks()
    {
        var load = AppFacade.resManager.LoadAssetAsync(Bank, typeof(SoundBank), 0);
        yield return load;
        if (load.asset is SoundBank bank) Sounds.Add(bank);
    }
}
