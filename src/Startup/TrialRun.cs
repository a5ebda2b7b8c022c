using System.Text.Json;

namespace Startup;

/// <summary>What was downloaded and runs in the program itself is on trial until the title screen. If the program dies twice on the way there, it is left out until something newer comes.</summary>
public static class TrialRun
{
    private const int MostDeaths = 2;

    private static readonly HashSet<string> onTrial = [];

    static TrialRun() => Application.Ended += static () => End(static deaths => deaths - 1);

    private static string File => Path.Combine(Folders.Lasting, "trial.json");

    /// <summary>Whether something may run, and begins its trial.</summary>
    /// <param name="subject">What kind of thing it is. There is one of each.</param>
    /// <param name="version">Which one it is, so that a newer one is tried afresh.</param>
    public static bool Admits(string subject, string version)
    {
        var record = Read();
        int deaths = record.TryGetValue(subject, out var last) && last.Version == version ? last.Deaths : 0;
        if (deaths >= MostDeaths) return false;

        // It counts as dead until it shows that it isn't.
        record[subject] = new Trial(version, deaths + 1);
        Save(record);
        onTrial.Add(subject);
        return true;
    }

    /// <summary>The title screen is there.</summary>
    public static void Pass() => End(static _ => 0);

    private static void End(Func<int, int> judge)
    {
        if (onTrial.Count == 0) return;
        var record = Read();
        foreach (string subject in onTrial)
            if (record.TryGetValue(subject, out var trial)) record[subject] = trial with { Deaths = judge(trial.Deaths) };
        Save(record);
        onTrial.Clear();
    }

    private static Dictionary<string, Trial> Read()
    {
        try
        {
            return System.IO.File.Exists(File) ? JsonSerializer.Deserialize<Dictionary<string, Trial>>(System.IO.File.ReadAllBytes(File)) ?? [] : [];
        }
        catch (JsonException)
        {
            return [];
        }
    }

    /// <summary>Where nothing can be written, the game begins nevertheless: it tells the player itself.</summary>
    private static void Save(Dictionary<string, Trial> record)
    {
        try
        {
            SafeFile.Write(File, JsonSerializer.SerializeToUtf8Bytes(record));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Error($"{File} can't be written: {exception.Message}");
        }
    }

    private sealed record Trial(string Version, int Deaths);
}
