namespace Nimbrel;

/// <summary>Where the player stands in the queue.</summary>
public class QueueStatusInfo : CorvaleBufferBase
{
    public QueueStatusType Type;
    public ErrorCode ErrCode;
    public string ErrMsg = "";
    public int CurPosition;
    public int TotalCount;
    public int EstimatedTime;

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(Type);
        writer.Write(ErrCode);
        writer.Write(ErrMsg);
        writer.Write(CurPosition);
        writer.Write(TotalCount);
        writer.Write(EstimatedTime);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadEnum(ref Type);
        reader.ReadEnum(ref ErrCode);
        reader.Read(ref ErrMsg);
        reader.Read(ref CurPosition);
        reader.Read(ref TotalCount);
        reader.Read(ref EstimatedTime);
    }
}
