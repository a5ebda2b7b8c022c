namespace KX.DevTools;

/// <summary>Says something every second, each time with another level, for whoever tries a viewer of the log.</summary>
public sealed class RemoteLogTest : Behaviour
{
    private double m_lastLogTime;
    private int m_logIndex;

    protected override void OnFirstFrame() => m_lastLogTime = Time.RealTime;

    protected override void OnFrame()
    {
        if (Time.RealTime - m_lastLogTime <= 1) return;
        m_lastLogTime = Time.RealTime;
        switch (m_logIndex % 5)
        {
            case 0: Log.Error($"A Error Log {m_logIndex}"); break;
            case 1: Log.Warning($"A Warning Log {m_logIndex}"); break;
            case 2: Log.Info($"A Log {m_logIndex}"); break;
            case 3: Log.Exception(new InvalidOperationException("Test Log")); break;
        }

        m_logIndex++;
    }
}
