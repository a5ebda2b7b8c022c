namespace KX.Manager;

/// <summary>Combines the progress of all start steps into one value that never decreases.</summary>
/// <remarks>The number of steps is not known in advance, so each one takes a part of the remaining range, and the last one all of it.</remarks>
internal sealed class StartupProgress
{
    private string step = "";
    private float start;

    /// <summary>The progress of the whole start, 0 to 1.</summary>
    public float Value { get; private set; }

    /// <summary>Sets the progress of a step, 0 to 1. Another name than in the last call begins a new step.</summary>
    /// <param name="part">The part of the remaining range that the whole step takes, 0 to 1.</param>
    public void Report(string step, float fraction, float part)
    {
        if (step != this.step) (this.step, start) = (step, Value);
        Value = Math.Max(Value, start + (fraction * part * (1 - start)));
    }
}
