using System.Text.Json;

namespace Startup;

/// <summary>What was downloaded and runs in the program itself is on trial until the title screen. If the program dies twice on the way there, it is left out until something newer comes.</summary>
public static class CrashLoopGuard
{
    private const int MaxDeaths = 2;

    /// <summary>The versions that are on trial in this run, by what kind of thing they are.</summary>
    private static readonly Dictionary<string, string> onTrial = [];

    /// <summary>The record is on the disk as it was last written.</summary>
    private static bool isRecorded;

    static CrashLoopGuard() => Application.Ended += static () =>
    {
        IsPaused = true;
        Forget();
    };

    /// <summary>While something downloads, an end of the program says nothing against what runs.</summary>
    public static bool IsPaused
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Judge(deaths => value ? deaths - 1 : deaths + 1);
        }
    }

    /// <summary>Starts the program anew, at once. Whoever began it says how.</summary>
    public static Action? Restart { get; set; }

    private static string File => Path.Combine(Folders.Lasting, "trial.json");

    /// <summary>Whether something may run, and begins its trial.</summary>
    /// <param name="subject">What kind of thing it is. There is one of each.</param>
    /// <param name="version">Which one it is, so that a newer one is tried afresh.</param>
    public static bool Admits(string subject, string version)
    {
        if (IsLeftOut(subject, version)) return false;
        Begin(subject, version);
        return true;
    }

    /// <summary>What runs already was admitted, though its present trial counts as one more death so far.</summary>
    public static bool IsLeftOut(string subject, string version) => !IsOnTrial(subject, version) && DeathsOf(subject, version) >= MaxDeaths;

    /// <summary>The rest of this run is its trial. However often it is said, a run counts once.</summary>
    public static void Begin(string subject, string version)
    {
        if (IsOnTrial(subject, version)) return;
        onTrial[subject] = version;
        // It counts as dead until it shows that it isn't.
        Record(subject, version, DeathsOf(subject, version) + 1);
    }

    /// <summary>It has shown that it can't run. False when that can't be noted: the next start would try it again.</summary>
    public static bool LeaveOut(string subject, string version)
    {
        onTrial.Remove(subject);
        Record(subject, version, MaxDeaths);
        return isRecorded;
    }

    /// <summary>The game can't go on. If something on trial may be at fault, it starts anew by itself, and after the second time without that. Otherwise this returns.</summary>
    public static void Fail(string problem)
    {
        // Where no death can be noted, this would never end.
        if (IsPaused || onTrial.Count == 0 || !isRecorded) return;
        Log.Warning($"The game starts anew, since what is new in it may be at fault: {problem}");
        Restart?.Invoke();
    }

    /// <summary>The title screen is there.</summary>
    public static void Pass()
    {
        Judge(static _ => 0);
        Forget();
    }

    /// <summary>Deletes the record of failed trials. To be called before any trial begins.</summary>
    internal static void DeleteRecord() => System.IO.File.Delete(File);

    /// <summary>The program is as at its start.</summary>
    internal static void Forget() => onTrial.Clear();

    private static bool IsOnTrial(string subject, string version) => onTrial.TryGetValue(subject, out string? known) && known == version;

    private static int DeathsOf(string subject, string version) => Read().TryGetValue(subject, out var last) && last.Version == version ? last.Crashes : 0;

    private static void Record(string subject, string version, int deaths)
    {
        var record = Read();
        record[subject] = new CrashRecord(version, deaths);
        Save(record);
    }

    private static void Judge(Func<int, int> judge)
    {
        if (onTrial.Count == 0) return;
        var record = Read();
        foreach (var (subject, version) in onTrial)
            if (record.TryGetValue(subject, out var trial) && trial.Version == version) record[subject] = trial with { Crashes = judge(trial.Crashes) };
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

    /// <summary>Where nothing can be written, the game begins nevertheless: it tells the player itself.</summary>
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

    private sealed record CrashRecord(string Version, int Crashes);
}
