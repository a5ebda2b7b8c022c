namespace KX.Manager;

/// <summary>Combines the progress of all start steps into one value that never decreases.</summary>
/// <remarks>The number of steps is not known in advance, so each one takes half of the remaining range, and the last one all of it.</remarks>
internal sealed class StartupProgress
{
    private string step = "";
    private float start;

    /// <summary>The progress of the whole start, 0 to 1.</summary>
    public float Value { get; private set; }

    public void Report(string step, float fraction, bool isLast = false)
    {
        if (step != this.step) (this.step, start) = (step, Value);
        float left = 1 - start;
        Value = Math.Max(Value, start + (fraction * (isLast ? left : left / 2)));
    }
}
