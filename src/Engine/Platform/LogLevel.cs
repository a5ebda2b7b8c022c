namespace Engine.Platform;

/// <summary>The severity of a log line. Scripts use the values as numbers.</summary>
[Exposed]
public enum LogLevel
{
    Error = 0,
    Assertion = 1,
    Warning = 2,
    Log = 3,
    Exception = 4,
}
