/*
 * Holds the record that QueueService delivers with QueueStatusEvent, read and written by one
 * Exchange method.
 */
namespace Nimbrel;

/// <summary>A status message of the login queue, with the player's position.</summary>
public class QueueStatusInfo : CorvaleBufferBase
{
    public QueueStatusType Type;
    public ErrorCode ErrCode;
    public string ErrMsg = "";
    public int CurPosition;
    public int TotalCount;
    public int EstimatedTime;

    protected override void Exchange(CorvaleFields fields)
    {
        // Enums go through PassEnum, other fields through Pass; the sequence must stay as the kit
        // has it.
        fields.PassEnum(ref Type);
        fields.PassEnum(ref ErrCode);
        fields.Pass(ref ErrMsg);
        fields.Pass(ref CurPosition);
        fields.Pass(ref TotalCount);
        fields.Pass(ref EstimatedTime);
    }
}
