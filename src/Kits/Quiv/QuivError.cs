namespace QuivMobile;

/// <summary>What an error code of the patch core is made of.</summary>
/// <param name="Module">Who failed.</param>
/// <param name="Kind">In which way; see <see cref="QuivFailure"/>. A service tells what the player can do about it: a <see cref="QuivErrorType"/>.</param>
/// <param name="Number">What the system or the service calls it.</param>
public readonly record struct QuivError(QuivModule Module, int Kind, int Number)
{
    // The system's own numbers for a disk or a quota that has no room left.
    private const int Full = 28, FullDirectory = 39, FullVolume = 112;

    public QuivError(uint code) : this((QuivModule)(code >> 24), (byte)(code >> 16), (ushort)code)
    {
    }

    public uint Code => ((uint)Module << 24) | ((uint)(byte)Kind << 16) | (ushort)Number;

    /// <summary>What the player can do something about.</summary>
    public QuivErrorType Type => (Module, Kind) switch
    {
        (QuivModule.Download, QuivFailure.Timeout) => QuivErrorType.NetTimeout,
        (QuivModule.Download, QuivFailure.Network) => QuivErrorType.Network,
        (QuivModule.Download, QuivFailure.Device) or (QuivModule.System, _) =>
            Number is Full or FullDirectory or FullVolume ? QuivErrorType.NoSpace : QuivErrorType.OtherSystemError,
        (QuivModule.Service, _) => (QuivErrorType)Kind,
        _ => QuivErrorType.OtherError,
    };
}

public enum QuivModule
{
    Download = 1,
    System = 2,
    Service = 3,
}

/// <summary>The ways in which a download fails.</summary>
public static class QuivFailure
{
    public const int Timeout = 1;
    public const int Network = 2;
    public const int Device = 5;
}

public enum QuivErrorType
{
    None = 0,
    Network = 1,
    NetTimeout = 2,
    NoSpace = 3,
    OtherSystemError = 4,
    OtherError = 5,

    /// <summary>This version can't be updated any more.</summary>
    VersionNotSupported = 6,
    CantTell = 7,
    NetNotSupported = 8,
}
