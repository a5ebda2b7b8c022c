namespace Nimbrel.Local;

/// <summary>Answers in the order of the questions, on other threads than the one that asked, as real kits do.</summary>
internal sealed class AnsweringThread
{
    private readonly Lock queueing = new();
    private Task last = Task.CompletedTask;

    public void Run(Action answer)
    {
        lock (queueing) last = last.ContinueWith(_ => Guarded(answer), TaskScheduler.Default);
    }

    /// <summary>Waits for what was asked last, but not for ever.</summary>
    public void Finish()
    {
        lock (queueing) last.Wait(TimeSpan.FromSeconds(1));
    }

    private static void Guarded(Action answer)
    {
        try
        {
            answer();
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
    }
}
