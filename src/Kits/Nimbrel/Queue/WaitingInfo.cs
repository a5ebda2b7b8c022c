namespace Nimbrel;

/// <summary>How long the queue is.</summary>
public class WaitingInfo : CorvaleBufferBase
{
    public uint Position;
    public uint QueueLen;
    public uint EstimateTime;

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(ref Position);
        fields.Pass(ref QueueLen);
        fields.Pass(ref EstimateTime);
    }
}
