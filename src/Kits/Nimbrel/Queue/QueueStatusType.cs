namespace Nimbrel;

/// <summary>The type of a status message of the login queue.</summary>
public enum QueueStatusType
{
    Invalid,
    JoinQueue,
    ExitQueue,
    Status,
}
