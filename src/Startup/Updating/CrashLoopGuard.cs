using System.Text.Json;
using System.Text.Json.Serialization;

namespace Startup;

/// <summary>
/// Disables an update after repeated crashes. Downloaded code is on trial until the game reaches the title screen: a version that crashes
/// twice before that is not used again.
/// </summary>
public static class CrashLoopGuard
{
    private const int MaxCrashes = 2;

    /// <summary>The version on trial, by the kind of update. The game has not reached the title screen with it yet.</summary>
    private static readonly Dictionary<string, string> onTrial = [];

    /// <summary>Whether the last change of the crash record was written to the disk.</summary>
    private static bool isRecorded;

    static CrashLoopGuard() => Application.Ended += static () =>
    {
        IsPaused = true;
        Forget();
    };

    /// <summary>Whether the trials are paused, as during a download. If the program ends while they are, that doesn't count as a crash.</summary>
    public static bool IsPaused
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            UpdateCrashes(crashes => value ? crashes - 1 : crashes + 1);
        }
    }

    /// <summary>Restarts the program at once. Set by the launcher.</summary>
    public static Action? Restart { get; set; }

    private static string File => Path.Combine(Folders.Lasting, "trial.json");

    /// <summary>Returns whether a version may run, and if so begins its trial.</summary>
    /// <param name="subject">The kind of update, which has one version at a time.</param>
    /// <param name="version">The version. Crashes of other versions don't count.</param>
    public static bool TryBegin(string subject, string version)
    {
        if (IsDisabled(subject, version)) return false;
        Begin(subject, version);
        return true;
    }

    /// <summary>
    /// Whether a version is disabled, by two crashes or by <see cref="Disable"/>. False while it is on trial in this run, since its crash is counted
    /// in advance.
    /// </summary>
    public static bool IsDisabled(string subject, string version) => !IsOnTrial(subject, version) && CrashesOf(subject, version) >= MaxCrashes;

    /// <summary>Puts a version on trial until the game reaches the title screen. No effect if it is on trial already.</summary>
    public static void Begin(string subject, string version)
    {
        if (IsOnTrial(subject, version)) return;
        onTrial[subject] = version;
        // The crash is counted in advance, and removed when the game reaches the title screen.
        Record(subject, version, CrashesOf(subject, version) + 1);
    }

    /// <summary>Disables a version that can't run. False when that can't be saved, so that the next start would try it again.</summary>
    public static bool Disable(string subject, string version)
    {
        onTrial.Remove(subject);
        Record(subject, version, MaxCrashes);
        return isRecorded;
    }

    /// <summary>
    /// Restarts the program after a fatal error if an update is on trial, because that may be the cause. No effect while the trials are paused,
    /// or if the crash could not be recorded.
    /// </summary>
    public static void Fail(string problem)
    {
        // Without a record on the disk, the restarts would never end.
        if (IsPaused || onTrial.Count == 0 || !isRecorded) return;
        Log.Warning($"The game restarts, since an update may have caused this error: {problem}");
        Restart?.Invoke();
    }

    /// <summary>Accepts all updates on trial, because the game has reached the title screen.</summary>
    public static void Pass()
    {
        UpdateCrashes(static _ => 0);
        Forget();
    }

    /// <summary>Deletes the crash record, and so enables all disabled versions again. Call it before any trial begins.</summary>
    internal static void DeleteRecord() => System.IO.File.Delete(File);

    /// <summary>Takes all updates off trial, without changing the crash record on the disk.</summary>
    internal static void Forget() => onTrial.Clear();

    private static bool IsOnTrial(string subject, string version) => onTrial.TryGetValue(subject, out string? known) && known == version;

    private static int CrashesOf(string subject, string version) => Read().TryGetValue(subject, out var last) && last.Version == version ? last.Crashes : 0;

    private static void Record(string subject, string version, int crashes)
    {
        var record = Read();
        record[subject] = new CrashRecord(version, crashes);
        Save(record);
    }

    private static void UpdateCrashes(Func<int, int> update)
    {
        if (onTrial.Count == 0) return;
        var record = Read();
        foreach (var (subject, version) in onTrial)
            if (record.TryGetValue(subject, out var trial) && trial.Version == version) record[subject] = trial with { Crashes = update(trial.Crashes) };
        Save(record);
    }

    private static Dictionary<string, CrashRecord> Read()
    {
        try
        {
            return System.IO.File.Exists(File) ? JsonSerializer.Deserialize<Dictionary<string, CrashRecord>>(System.IO.File.ReadAllBytes(File)) ?? [] : [];
        }
        catch (JsonException)
        {
            return [];
        }
    }

    /// <summary>Writes the crash record. An error is only logged, since the game itself reports a failing disk to the player.</summary>
    private static void Save(Dictionary<string, CrashRecord> record)
    {
        isRecorded = false;
        try
        {
            SafeFile.Write(File, JsonSerializer.SerializeToUtf8Bytes(record));
            isRecorded = true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{File} can't be written: {exception.Message}");
        }
    }

    /// <summary>The number of crashes of a version on trial, stored under its old name "Deaths".</summary>
    private sealed record CrashRecord(string Version, [property: JsonPropertyName("Deaths")] int Crashes);
}
