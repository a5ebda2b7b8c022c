namespace Nimbrel;

/// <summary>What a report of the queue is about.</summary>
public enum QueueStatusType
{
    Invalid,
    JoinQueue,
    ExitQueue,
    Status,
}
