using System.Globalization;
using System.Net;
using System.Net.Sockets;

namespace GameServer;

/// <summary>The command-line options of the game server.</summary>
internal sealed record Options
{
    public const string Usage = """
        GameServer [--address 127.0.0.1] [--port 7350] [--data FOLDER] [--land FILE] [--numbers FOLDER]
          --address  the IPv4 address to listen on; by default, only this machine can connect
          --port     the port for TCP and UDP; 0 for any free one
          --data     the folder for the server's private key, which is created if it doesn't exist, and for the clients' settings
          --land     the packer's file with the walkable terrain; without it, the terrain is level
          --numbers  the folder of fights.json and evening.json, and optionally limits.json
        """;

    public IPAddress Address { get; init; } = IPAddress.Loopback;

    public int Port { get; init; } = 7350;

    public string Data { get; init; } = AppContext.BaseDirectory;

    /// <summary>The file with the terrain that creatures can walk on; empty for level ground.</summary>
    public string Land { get; init; } = "";

    /// <summary>The folder with fights.json and evening.json, and optionally limits.json.</summary>
    public string Numbers { get; init; } = AppContext.BaseDirectory;

    /// <summary>The output for log lines; by default, the standard output.</summary>
    public Stream Log { get; init; } = Console.OpenStandardOutput();

    /// <summary>The clock of the game world. Timeouts and rate limits of connections don't use it.</summary>
    public TimeProvider Clock { get; init; } = TimeProvider.System;

    /// <exception cref="ArgumentException">An option is unknown, or its value is missing or invalid.</exception>
    public static Options Parse(ReadOnlySpan<string> arguments)
    {
        var options = new Options();
        for (; !arguments.IsEmpty; arguments = arguments[2..])
        {
            string value = arguments.Length > 1 ? arguments[1] : "";
            options = arguments[0] switch
            {
                "--address" when IPAddress.TryParse(value, out var address) && address.AddressFamily == AddressFamily.InterNetwork => options with { Address = address },
                "--port" when ushort.TryParse(value, NumberStyles.None, CultureInfo.InvariantCulture, out ushort port) => options with { Port = port },
                "--land" when File.Exists(value) => options with { Land = value },
                "--numbers" when Directory.Exists(value) => options with { Numbers = value },
                "--data" when value.Length > 0 => options with { Data = value },
                "--land" or "--numbers" when value.Length > 0 => throw new ArgumentException($"{arguments[0]}: {value} doesn't exist."),
                _ => throw new ArgumentException($"\"{arguments[0]} {value}\" is not a valid option."),
            };
        }

        return options;
    }
}
