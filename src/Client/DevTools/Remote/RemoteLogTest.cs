namespace KX.DevTools;

/// <summary>Logs an error, a warning, an info and an exception in turn, over and over, to try out a log viewer.</summary>
public sealed class RemoteLogTest : Behaviour
{
    private double lastLogTime;
    private int logIndex;

    protected override void OnFirstFrame() => lastLogTime = Time.RealTime;

    protected override void OnFrame()
    {
        if (Time.RealTime - lastLogTime <= 1) return;
        lastLogTime = Time.RealTime;
        switch (logIndex % 5)
        {
            case 0: Log.Error($"A Error Log {logIndex}"); break;
            case 1: Log.Warning($"A Warning Log {logIndex}"); break;
            case 2: Log.Info($"A Log {logIndex}"); break;
            case 3: Log.Exception(new InvalidOperationException("Test Log")); break;
        }

        logIndex++;
    }
}
