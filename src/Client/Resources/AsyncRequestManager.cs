using KX.Core;

namespace KX.Manager;

/// <summary>Pumps the requests that go on over several frames, and the routines of others.</summary>
[Exposed]
public class AsyncRequestManager : View
{
}
