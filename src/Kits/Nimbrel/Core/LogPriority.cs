namespace Nimbrel;

/// <summary>How much the cloud kit says.</summary>
public enum LogPriority
{
    Debug,
    Info,
    Warning,
    Event,
    Error,
    None,
}
