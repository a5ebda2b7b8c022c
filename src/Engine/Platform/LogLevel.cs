namespace Engine.Platform;

/// <summary>How much a log line matters. The numbers are stored and sent.</summary>
[Exposed]
public enum LogLevel
{
    Error = 0,
    Assertion = 1,
    Warning = 2,
    Log = 3,
    Exception = 4,
}
