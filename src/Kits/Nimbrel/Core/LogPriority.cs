namespace Nimbrel;

/// <summary>The severity of a log message of the cloud kit.</summary>
public enum LogPriority
{
    Debug,
    Info,
    Warning,
    Event,
    Error,
    None,
}
