using System.Globalization;
using System.Text.Json;
using KX.Network;
using UpdateServer;

namespace GameServer;

/// <summary>The limits for clients. Each property is explained in limits.json.</summary>
internal sealed record Limits
{
    private const string FileName = "limits.json";

    /// <summary>The maximum of simultaneous connections that the reliable UDP protocol supports.</summary>
    private const int MaxUdpConnections = 4095;

    public required int MaxPlayers { get; init; }

    public required int MaxConnections { get; init; }

    public required int MaxPerAddress { get; init; }

    public required double LoginTimeout { get; init; }

    public required double IdleTimeout { get; init; }

    public required double DisconnectDelay { get; init; }

    public required double ReconnectSeconds { get; init; }

    public required int MaxMessageLength { get; init; }

    public required int MaxFirstMessageLength { get; init; }

    public required int MessagesPerSecond { get; init; }

    public required int MaxPacketsPerUpdate { get; init; }

    public required int MaxNameLength { get; init; }

    public required int MaxTextLength { get; init; }

    public required int ChatBurst { get; init; }

    public required double SecondsPerChatLine { get; init; }

    public required float MaxSpeed { get; init; }

    public required float SightRange { get; init; }

    public required int MaxAppearanceValues { get; init; }

    public required int MaxVisibleItems { get; init; }

    public required double TimeBroadcastInterval { get; init; }

    public required int MaxRecordingLength { get; init; }

    public required int MaxRecordingStorage { get; init; }

    public required int RecordingsPerMinute { get; init; }

    public required int RecordingPorts { get; init; }

    /// <summary>Loads limits.json from a folder. If the folder is null or lacks it, loads the default one next to the server.</summary>
    public static Limits Load(string? folder = null) =>
        ConfigFile.Load<Limits>(folder is not null && File.Exists(Path.Combine(folder, FileName)) ? folder : null, FileName, static (limits, errors) => limits.Check(errors));

    /// <summary>Returns these limits, with no more connections than the system's limit of open files allows. Logs a reduction.</summary>
    public Limits FitToSystem(LogWriter log)
    {
        // Connections for voice recordings need as many again.
        if (FileDescriptorLimit.Available / 2 is not { } most || most >= MaxConnections) return this;
        log.Write($"The system limits the server to {FileDescriptorLimit.Max} open files, and so to {most} connections instead of {MaxConnections}.");
        return this with { MaxConnections = most };
    }

    private void Check(ConfigErrors errors)
    {
        foreach (var limit in typeof(Limits).GetProperties())
        {
            double value = Convert.ToDouble(limit.GetValue(this), CultureInfo.InvariantCulture);
            double least = limit.Name switch
            {
                // A login needs messages of this length.
                nameof(MaxMessageLength) or nameof(MaxFirstMessageLength) => 256,
                // 0 turns these features off.
                nameof(DisconnectDelay) or nameof(ReconnectSeconds) or nameof(MaxAppearanceValues) or nameof(MaxVisibleItems) or nameof(MaxRecordingStorage) or nameof(RecordingsPerMinute) => 0,
                _ => limit.PropertyType == typeof(int) ? 1 : 0.1,
            };
            if (value < least) errors.Add(JsonNamingPolicy.CamelCase.ConvertName(limit.Name), string.Create(CultureInfo.InvariantCulture, $"it has to be {least} or more, not {limit.GetValue(this)}."));
        }

        if (MaxMessageLength > Frame.MaxLength) errors.Add("maxMessageLength", $"it can't exceed {Frame.MaxLength}, the maximum of clients.");
        if (MaxPlayers > MaxUdpConnections) errors.Add("maxPlayers", $"it can't exceed {MaxUdpConnections}, the maximum of connections over UDP.");
        if (MaxConnections < MaxPlayers) errors.Add("maxConnections", $"it can't be less than maxPlayers, {MaxPlayers}.");
    }
}
