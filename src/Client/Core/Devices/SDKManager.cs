using KX.Core;

namespace KX.Manager;

/// <summary>The log-in as the scripts know it. The login module does the work; these two are kept for scripts that still call them.</summary>
[Exposed]
public class SDKManager : View
{
    [Exposed]
    public void Login(int type)
    {
    }

    [Exposed]
    public void LoginOut(int type)
    {
    }
}
