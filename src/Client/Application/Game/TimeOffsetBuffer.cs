namespace KX.Manager;

/// <summary>How far the server's clock is ahead of the time since the start.</summary>
internal sealed class TimeOffsetBuffer
{
    private double bufferValue;

    public double Output => bufferValue;

    public void Input(double serverTime) => bufferValue = serverTime - Time.RealTime;

    /// <summary>The server is about to tell its time anew. Until then the last one goes on.</summary>
    public void Reset()
    {
    }
}
