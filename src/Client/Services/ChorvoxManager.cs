using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Records, sends and plays voice messages.</summary>
[Exposed]
public class ChorvoxManager : View
{
    /// <summary>Is told who plays. There is no voice service behind it yet.</summary>
    public void ChorvoxInit(string openid, int msOut) => GameLog.Log("There are no voice messages in this build.");
}
