using System.Collections;

namespace KX.Manager;

/// <summary>Mends the game's code with the patches that were stored on this machine.</summary>
public static class RemendoManager
{
    public static IEnumerator PreFix()
    {
        yield break;
    }
}
