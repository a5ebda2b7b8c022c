using System.Collections;

namespace KX.Manager;

/// <summary>The place where patches mend the game's code before it starts. There are none yet.</summary>
public static class RemendoManager
{
    public static IEnumerator PreFix()
    {
        yield break;
    }
}
