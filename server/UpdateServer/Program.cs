using System.Net;
using System.Security.Cryptography;
using System.Text.Json;
using UpdateServer;

const string usage = """
    UpdateServer serve FOLDER [PORT]
        Gives out the files of a folder. The port is 8070 unless you say otherwise.

    UpdateServer publish GAME FOLDER KEY VERSION ADDRESS
        Puts the scripts of a packed game into the folder, signed, as the version that players are to have.
        KEY is the publisher's private key. Where there is none, it is made, with the public one beside it: that
        one, publisher.pem, goes among the files of the game. ADDRESS is the one that players reach the server at.
    """;

try
{
    switch (args)
    {
        case ["serve", var folder, .. var rest] when rest.Length < 2:
            using (var server = new FileServer(folder, rest is [var port] ? int.Parse(port) : 8070))
            {
                Console.WriteLine($"{server.Address} gives out {Path.GetFullPath(folder)}");
                await server.Run();
            }

            return 0;
        case ["publish", var game, var folder, var key, var version, var address]:
            new Publisher(folder, Publisher.LoadKey(key)).PublishScripts(game, int.Parse(version), address);
            return 0;
        default:
            Console.Error.WriteLine(usage);
            return 2;
    }
}
catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentException or FormatException or HttpListenerException
    or JsonException or InvalidDataException or CryptographicException)
{
    Console.Error.WriteLine(exception.Message);
    return 1;
}
