using System.Net.Sockets;
using System.Runtime.InteropServices;
using GameServer;

try
{
    using var server = new Server(Options.Parse(args));
    bool isOver = false;
    using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
    using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
    while (!Volatile.Read(ref isOver))
    {
        server.Update();
        Thread.Sleep(5);
    }

    return 0;

    void End(PosixSignalContext context) => context.Cancel = isOver = true;
}
catch (ArgumentException exception)
{
    Console.Error.WriteLine($"{exception.Message}\n{Options.Usage}");
    return 2;
}
catch (SocketException exception)
{
    Console.Error.WriteLine($"The server can't start: {exception.Message}");
    return 1;
}
