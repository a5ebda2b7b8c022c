using KX.Core;

namespace KX.Manager;

/// <summary>An empty login interface, kept for scripts that may call it. The login module does the work.</summary>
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
