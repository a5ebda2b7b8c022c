namespace KX.Manager;

/// <summary>Joins the stretches of the start, each of which counts from 0 to 1, into one way that never leads back.</summary>
/// <remarks>How many stretches there will be is not known ahead, so each takes half of the way that is left, and the last one all.</remarks>
internal sealed class StartupProgress
{
    private string stretch = "";
    private float start;

    /// <summary>0 to 1.</summary>
    public float Value { get; private set; }

    public void Report(string stretch, float share, bool isLast = false)
    {
        if (stretch != this.stretch) (this.stretch, start) = (stretch, Value);
        float left = 1 - start;
        Value = Math.Max(Value, start + (share * (isLast ? left : left / 2)));
    }
}
