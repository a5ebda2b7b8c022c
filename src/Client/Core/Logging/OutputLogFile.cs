using KX.Const;
using KX.Core;
using KX.Utility;

namespace KX;

/// <summary>Writes the log to a file, and uploads log files on request.</summary>
/// <remarks>
/// Each day has up to three files: a temporary, a current and a previous one. A run writes to the temporary file until
/// <see cref="TempToCurrent"/> is called, and then to the current one.
/// </remarks>
[Exposed]
public class OutputLogFile
{
    private const int last = 1;
    private const int current = 2;

    /// <summary>The date in the file names: that of the program's start, so that a run past midnight stays in its file.</summary>
    private static readonly string logName = DateTime.Now.ToString("yyyyMMdd");

    private static readonly Lock writing = new();
    private static readonly LogDeduplication repeated = new();
    private static bool isRecord;
    private static bool isTemp = true;
    private static StreamWriter? writer;

    static OutputLogFile() => Facade.Over += static () => recordLogFile = false;

    [Exposed] public static OutputLogFile instance { get; } = new();

    /// <summary>The player's id in the names of uploaded log files.</summary>
    public static string playerGBID { get; set; } = "unknown";

    public static bool recordLogFile
    {
        get => isRecord;
        set
        {
            if (value == isRecord) return;
            if (value) Start();
            else Stop();
        }
    }

    private static string logPath => Path.Combine(Folders.Lasting, "log");

    private static string currentName => Path.Combine(logPath, $"outLog_{logName}.log");

    private static string lastName => Path.Combine(logPath, $"outLog_last_{logName}.log");

    private static string tempName => Path.Combine(logPath, $"outLog_temp_{logName}.log");

    /// <summary>Returns the path of a log file by its type: 1 the previous file, 2 the one that is being written; null for others.</summary>
    public static string? GetName(int type) => type switch
    {
        last => lastName,
        current => isTemp ? tempName : currentName,
        _ => null,
    };

    /// <summary>
    /// Turns the current file into the previous one. Then turns the temporary file into the current one, or deletes it if
    /// <see cref="recordLogFile"/> is off.
    /// </summary>
    public static void TempToCurrent()
    {
        isTemp = false;
        if (!File.Exists(tempName))
        {
            GameLog.Log($"Cant find file: {tempName}");
            return;
        }

        bool recording = isRecord;
        try
        {
            if (File.Exists(currentName)) File.Move(currentName, lastName, overwrite: true);
            recordLogFile = false;
            if (recording) File.Move(tempName, currentName);
            else File.Delete(tempName);
            recordLogFile = recording;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            recordLogFile = false;
            GameLog.Log(exception.Message);
        }
    }

    /// <summary>Uploads a log file to the log server, in the background. See <see cref="GetName"/> for the types.</summary>
    [Exposed]
    public void StartUploadFile(int type)
    {
        if (GetName(type) is not { } path)
        {
            GameLog.Log("Log file type error");
            return;
        }

        if (!File.Exists(path))
        {
            GameLog.Log($"Cant find file：{path}");
            return;
        }

        string name = $"Log_{playerGBID}_{DateTime.Now}.log".Replace(' ', '_').Replace('/', '_').Replace(':', '_');
        var call = WebCall.Post(ClientSettings.Current.LogUploadAddress, new WebForm().AddFile("file", ReadWhileWritten(path), name));
        call.Completed += done => GameLog.Log(done.Error is null ? $"Log file upload complete: {name}" : $"Log flie upload failed: {done.Error}");
        call.Send();
    }

    private static byte[] ReadWhileWritten(string path)
    {
        using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        byte[] content = new byte[file.Length];
        file.ReadExactly(content);
        return content;
    }

    private static void Start()
    {
        try
        {
            Directory.CreateDirectory(logPath);
            var file = new FileStream(GetName(current)!, FileMode.Append, FileAccess.Write, FileShare.ReadWrite);
            lock (writing) writer = new StreamWriter(file) { AutoFlush = true };
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            GameLog.Log(exception.Message);
            return;
        }

        isRecord = true;
        Write($"System Info： {GameLog.systemInfo}");
        Log.Written += OnLogWritten;
        GameLog.Log("Start record log file.");
    }

    private static void Stop()
    {
        isRecord = false;
        GameLog.Log("Stop record log file.");
        Close();
    }

    private static void Close()
    {
        Log.Written -= OnLogWritten;
        lock (writing)
        {
            try
            {
                writer?.Dispose();
            }
            catch (IOException)
            {
                // The writer flushes what remains, which fails for the same reason as the writes before.
            }

            writer = null;
        }
    }

    /// <summary>Writes a log entry to the file. Skips warnings, assertions and most repetitions. Called from any thread.</summary>
    private static void OnLogWritten(LogEntry entry)
    {
        if (entry.Level is LogLevel.Warning or LogLevel.Assertion) return;
        // Logged for every request while the device has no network.
        if (entry.Message.Contains("sending message header failed", StringComparison.OrdinalIgnoreCase)) return;

        string? line;
        lock (writing) line = repeated.Take(entry.Message);
        if (line is null) return;
        Write($"[{DateTime.Now}] [{entry.Level}] : {line}");
        if (entry.StackTrace.Length > 0) Write(entry.StackTrace);
    }

    private static void Write(string line)
    {
        try
        {
            lock (writing) writer?.WriteLine(line);
        }
        catch (IOException exception)
        {
            // Most likely a full disk. The game continues without a log file.
            isRecord = false;
            Close();
            GameLog.LogWarning($"The log file can't be written and is closed: {exception.Message}");
        }
    }
}
