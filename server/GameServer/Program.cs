/*
 * Parses the options, starts the server and updates it until SIGINT or SIGTERM; exits with 2 for
 * bad options, 1 for a failed start.
 */
using System.Runtime.InteropServices;
using GameServer;
using GameServer.Evenings;
using GameServer.Fights;

Options options;
try
{
    options = Options.Parse(args);
}
catch (ArgumentException exception)
{
    Console.Error.WriteLine($"{exception.Message}\n{Options.Usage}");
    return 2;
}

Server server;
try
{
    server = new Server(options, CombatConfig.Load(options.Numbers), EveningConfig.Load(options.Numbers), Limits.Load(options.Numbers));
}
catch (Exception exception)
{
    Console.Error.WriteLine($"The server can't start:\n{exception.Message}");
    return 1;
}

using (server)
{
    bool isOver = false;
    using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
    using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
    // The signal handlers run on another thread, so the flag needs a volatile read.
    while (!Volatile.Read(ref isOver))
    {
        server.Update();
        Thread.Sleep(5);
    }

    // Cancelling the default handling keeps the process alive, so that the loop ends and Dispose
    // can still notify the players.
    void End(PosixSignalContext context) => context.Cancel = isOver = true;
}

return 0;
