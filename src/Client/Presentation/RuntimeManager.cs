using System.Collections;

namespace KX.Manager;

/// <summary>Loads the sounds that the game needs from its start on.</summary>
public static class RuntimeManager
{
    public static IEnumerator LoadABBanks()
    {
        yield break;
    }
}
