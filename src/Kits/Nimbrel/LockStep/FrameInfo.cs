namespace Nimbrel.LockStep;

/// <summary>What all players did in one step of a game that runs in step everywhere.</summary>
public sealed class FrameInfo : CorvaleBufferBase
{
    public int FrameId;
    public int RecvTickMS;

    /// <summary>So many of the records count. The others wait for their next use.</summary>
    public int ValidDataCount;
    public List<RelayData> DataCollection = [];

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(ref FrameId);
        fields.Pass(ref RecvTickMS);
        fields.Pass(DataCollection, ref ValidDataCount);
    }
}

/// <summary>What one player did.</summary>
public sealed class RelayData : CorvaleBufferBase
{
    public int PlayerId;
    public RelayDataFlag Flag;
    public int DelayMS;
    public readonly byte[] data = new byte[1024];
    public int dataLength;
    public int SequenceId;

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(ref PlayerId);
        fields.PassEnum(ref Flag);
        fields.Pass(ref DelayMS);
        fields.Pass(data, ref dataLength);
        fields.Pass(ref SequenceId);
    }
}

public enum RelayDataFlag
{
    None = 0,
    PlayerStatus = 1,
}

/// <summary>Who is in a room.</summary>
public sealed class LockStepRoomUserCollection : CorvaleBufferBase
{
    public List<string> RoomUserCollection = [];

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(RoomUserCollection);
    }
}
