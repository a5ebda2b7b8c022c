namespace Nimbrel;

/// <summary>The length of the login queue, and the player's position in it.</summary>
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
