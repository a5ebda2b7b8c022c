using System.Net;
using System.Net.Sockets;

namespace Velmora.Tests;

/// <summary>Finds ports for servers that are started later, or restarted on the same port.</summary>
/// <remarks>They are below the range from which the system assigns ports, so that no other connection takes them meanwhile.</remarks>
internal static class FreePort
{
    private const int First = 20_000, Count = 12_000;

    // Test programs that run at the same time begin at different ports.
    private static int next = Environment.ProcessId * 100;

    public static int Find()
    {
        for (int i = 0; i < Count; i++)
        {
            int port = First + (int)((uint)Interlocked.Increment(ref next) % Count);
            using var listener = new TcpListener(IPAddress.Any, port);
            try
            {
                listener.Start();
                return port;
            }
            catch (SocketException)
            {
                // It is in use.
            }
        }

        throw new InvalidOperationException("No port is free.");
    }
}
