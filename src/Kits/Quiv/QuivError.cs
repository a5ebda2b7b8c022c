namespace QuivMobile;

/// <summary>An error code of the publisher's patch core (<see cref="IQuivLibrary"/>), split into its parts.</summary>
/// <param name="Module">The module that failed.</param>
/// <param name="Kind">The kind of failure: a <see cref="QuivErrorType"/> of the service, or a <see cref="QuivFailure"/> of a download.</param>
/// <param name="Number">The error number of the operating system or the service.</param>
public readonly record struct QuivError(QuivModule Module, int Kind, int Number)
{
    // The error numbers for a full disk: one of Linux, two of Windows.
    private const int LinuxDiskFull = 28, WindowsHandleDiskFull = 39, WindowsDiskFull = 112;

    public QuivError(uint code) : this((QuivModule)(code >> 24), (byte)(code >> 16), (ushort)code)
    {
    }

    public uint Code => ((uint)Module << 24) | ((uint)(byte)Kind << 16) | (ushort)Number;

    /// <summary>The type of error, which selects the message for the player.</summary>
    public QuivErrorType Type => (Module, Kind) switch
    {
        (QuivModule.Download, QuivFailure.Timeout) => QuivErrorType.NetTimeout,
        (QuivModule.Download, QuivFailure.Network) => QuivErrorType.Network,
        (QuivModule.Download, QuivFailure.Device) or (QuivModule.System, _) =>
            Number is LinuxDiskFull or WindowsHandleDiskFull or WindowsDiskFull ? QuivErrorType.NoSpace : QuivErrorType.OtherSystemError,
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

/// <summary>The kinds of download failures.</summary>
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

    /// <summary>The installed version is too old to be updated.</summary>
    VersionNotSupported = 6,
    CantTell = 7,
    NetNotSupported = 8,
}
