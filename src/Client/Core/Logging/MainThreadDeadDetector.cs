using System.Text;
using KX.Core;
using KX.Manager;

namespace KX.Utility;

/// <summary>A watchdog that detects when the main thread hangs, and logs the last step that the scripts announced.</summary>
/// <remarks>It starts with the first announced step.</remarks>
[Exposed]
public static class MainThreadDeadDetector
{
    /// <summary>The interval between two checks for a new frame. If there is none, the main thread counts as hanging.</summary>
    private static readonly TimeSpan stallTimeout = TimeSpan.FromSeconds(3);

    private static readonly Lock @lock = new();
    private static readonly StringBuilder stalls = new();
    private static string currentMethod = "";
    private static volatile int frameCount;
    private static Thread? watch;

    private static string m_LogFile => Path.Combine(Folders.Lasting, "MainThreadDeadDetector.txt");

    /// <summary>Sets the name of the step that the scripts are about to run, which is logged if the main thread hangs.</summary>
    [Exposed]
    public static void OnMethod(string methodName)
    {
        lock (@lock) currentMethod = methodName;
        if (watch is null) Start();
    }

    private static void Start()
    {
        GameLoop.Add(FramePhase.BeforeRender, static () => frameCount = Time.FrameCount);
        watch = new Thread(Watch) { IsBackground = true, Name = "Main-thread watchdog" };
        watch.Start();
    }

    private static void Watch()
    {
        while (true) CheckFrame(stallTimeout);
    }

    /// <summary>Waits for the timeout, and records a hang if no frame reached its rendering meanwhile.</summary>
    internal static void CheckFrame(TimeSpan timeout)
    {
        int seen = frameCount;
        Thread.Sleep(timeout);
        if (seen == frameCount) RecordStall();
    }

    /// <summary>Logs a hang, and writes this run's hangs to a file. Runs on the watchdog's thread: the main thread may never continue.</summary>
    private static void RecordStall()
    {
        string method;
        lock (@lock) method = currentMethod;
        Log.Error($"The main thread hangs in {method}. {Facade.GetManager<LuaManager>().OrNull()?.DescribeRunningScript(TimeSpan.FromSeconds(1))}");
        stalls.AppendLine(method);
        try
        {
            SafeFile.Write(m_LogFile, Encoding.UTF8.GetBytes(stalls.ToString()));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{m_LogFile} can't be written: {exception.Message}");
        }
    }
}
