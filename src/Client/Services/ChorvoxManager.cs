using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>The place for voice messages. There is no service behind it yet.</summary>
[Exposed]
public class ChorvoxManager : View
{
    /// <summary>Is told who plays.</summary>
    public void ChorvoxInit(string openid, int msOut) => GameLog.Log("There are no voice messages in this build.");
}
