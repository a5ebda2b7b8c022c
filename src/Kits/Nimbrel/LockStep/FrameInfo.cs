namespace Nimbrel.LockStep;

/// <summary>The input of all players in one frame of a lockstep simulation.</summary>
public sealed class FrameInfo : CorvaleBufferBase
{
    public int FrameId;
    public int RecvTickMS;

    /// <summary>The number of valid records in <see cref="DataCollection"/>. Further ones are kept for reuse.</summary>
    public int ValidDataCount;
    public List<RelayData> DataCollection = [];

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(ref FrameId);
        fields.Pass(ref RecvTickMS);
        fields.Pass(DataCollection, ref ValidDataCount);
    }
}

/// <summary>The input of one player in a frame of a lockstep simulation.</summary>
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

/// <summary>The players in a room of a lockstep simulation.</summary>
public sealed class LockStepRoomUserCollection : CorvaleBufferBase
{
    public List<string> RoomUserCollection = [];

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(RoomUserCollection);
    }
}
