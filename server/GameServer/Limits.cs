using System.Globalization;
using System.Text.Json;
using KX.Network;
using UpdateServer;

namespace GameServer;

/// <summary>The limits for clients. Each field is explained in limits.json.</summary>
internal sealed record Limits
{
    private const string FileName = "limits.json";

    /// <summary>The maximum of connections that the reliable UDP protocol supports.</summary>
    private const int MostByUdp = 4095;

    public required int MostPlayers { get; init; }

    public required int MostConnections { get; init; }

    public required int MostFromAddress { get; init; }

    public required double Greeting { get; init; }

    public required double Silence { get; init; }

    public required double Farewell { get; init; }

    public required double Memory { get; init; }

    public required int LongestMessage { get; init; }

    public required int LongestGreeting { get; init; }

    public required int MessagesPerSecond { get; init; }

    public required int PacketsAtOnce { get; init; }

    public required int LongestName { get; init; }

    public required int LongestText { get; init; }

    public required int LinesAtOnce { get; init; }

    public required double SecondsPerLine { get; init; }

    public required float Speed { get; init; }

    public required float Sight { get; init; }

    public required int MostWorn { get; init; }

    public required int MostLying { get; init; }

    public required double TellsTime { get; init; }

    public required int LongestRecording { get; init; }

    public required int AllRecordings { get; init; }

    public required int RecordingsPerMinute { get; init; }

    public required int RecordingPorts { get; init; }

    /// <summary>Loads limits.json from a folder, or the server's own if the folder has none.</summary>
    public static Limits Load(string? folder = null) =>
        ConfigFile.Load<Limits>(folder is not null && File.Exists(Path.Combine(folder, FileName)) ? folder : null, FileName, static (limits, mistakes) => limits.Check(mistakes));

    /// <summary>Lowers the maximum of connections to the number of files that the system lets the server open.</summary>
    public Limits FitToSystem(LogWriter log)
    {
        // Connections for voice recordings need as many again.
        if (FileDescriptorLimit.Available / 2 is not { } most || most >= MostConnections) return this;
        log.Write($"The system lets the server open {FileDescriptorLimit.Max} files, so there are {most} connections at most, not {MostConnections}.");
        return this with { MostConnections = most };
    }

    private void Check(ConfigErrors mistakes)
    {
        foreach (var limit in typeof(Limits).GetProperties())
        {
            double value = Convert.ToDouble(limit.GetValue(this), CultureInfo.InvariantCulture);
            double least = limit.Name switch
            {
                // A login needs messages of this length.
                nameof(LongestMessage) or nameof(LongestGreeting) => 256,
                // 0 turns these features off.
                nameof(Farewell) or nameof(Memory) or nameof(MostWorn) or nameof(MostLying) or nameof(AllRecordings) or nameof(RecordingsPerMinute) => 0,
                _ => limit.PropertyType == typeof(int) ? 1 : 0.1,
            };
            if (value < least) mistakes.Add(JsonNamingPolicy.CamelCase.ConvertName(limit.Name), string.Create(CultureInfo.InvariantCulture, $"it has to be {least} or more, not {limit.GetValue(this)}."));
        }

        if (LongestMessage > Frame.MaxLength) mistakes.Add("longestMessage", $"games send {Frame.MaxLength} at most, not {LongestMessage}.");
        if (MostPlayers > MostByUdp) mistakes.Add("mostPlayers", $"UDP has room for {MostByUdp}, not {MostPlayers}.");
        if (MostConnections < MostPlayers) mistakes.Add("mostConnections", $"{MostPlayers} play at once, so it has to be {MostPlayers} or more, not {MostConnections}.");
    }
}
