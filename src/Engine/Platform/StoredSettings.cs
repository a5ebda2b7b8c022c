/*
 * Keeps int, float and text values by key in memory, backed by one JSON file in the lasting
 * folder. The first access loads the file, and later reads and changes work on that copy under one
 * lock. A change marks the copy as changed and starts a timer, whose callback serialises the whole
 * copy and writes it. A second lock lets one write run at a time, and is taken before the first,
 * so code that holds the first must not call Flush.
 */
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Engine.Platform;

/// <summary>The saved settings: one typed value for each key, kept in memory and saved shortly after a change.</summary>
/// <remarks>Thread-safe.</remarks>
public static class StoredSettings
{
    /// <summary>
    /// The shape of the JSON file. Set keeps a key in just one of the three dictionaries.
    /// </summary>
    private sealed class Content
    {
        public Dictionary<string, int> Ints { get; init; } = [];

        public Dictionary<string, float> Floats { get; init; } = [];

        public Dictionary<string, string?> Texts { get; init; } = [];
    }

    /// <summary>
    /// Without the named literals, a float that is NaN or infinite would make the serialisation
    /// throw.
    /// </summary>
    private static readonly JsonSerializerOptions form = new()
    {
        WriteIndented = true,
        NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
        Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    private static readonly TimeSpan delay = TimeSpan.FromSeconds(1);
    private static readonly Lock gate = new();
    private static readonly Lock writing = new();
    private static readonly Timer save = new(static _ => Flush());
    private static Content? loaded;
    /// <summary>
    /// True while memory holds changes that no write has picked up; saveIsDue is true while the
    /// timer is set. Both are guarded by gate.
    /// </summary>
    private static bool changed;
    private static bool saveIsDue;

    private static string FilePath => Path.Combine(Folders.Lasting, "settings.json");

    private static Content Values => loaded ??= Load();

    public static int GetInt(string key, int otherwise = 0)
    {
        lock (gate) return Values.Ints.GetValueOrDefault(key, otherwise);
    }

    public static float GetFloat(string key, float otherwise = 0)
    {
        lock (gate) return Values.Floats.GetValueOrDefault(key, otherwise);
    }

    public static string GetText(string key, string otherwise = "")
    {
        // A null text in the file counts as missing, so the caller gets the fallback.
        lock (gate) return Values.Texts.GetValueOrDefault(key) ?? otherwise;
    }

    public static void Set(string key, int value) => Set(key, value, static values => values.Ints);

    public static void Set(string key, float value) => Set(key, value, static values => values.Floats);

    /// <summary>Sets the text stored for a key. Null deletes the key.</summary>
    public static void Set(string key, string? value)
    {
        if (value is null) Delete(key);
        else Set(key, value, static values => values.Texts);
    }

    public static bool Has(string key)
    {
        lock (gate) return Values.Ints.ContainsKey(key) || Values.Floats.ContainsKey(key) || Values.Texts.ContainsKey(key);
    }

    public static void Delete(string key)
    {
        lock (gate)
            if (Remove(key)) SaveSoon();
    }

    public static void DeleteAll()
    {
        lock (gate)
        {
            // Replaces the values without loading the file first.
            loaded = new Content();
            SaveSoon();
        }
    }

    /// <summary>Saves pending changes immediately. If that fails, logs an error and tries again a second later.</summary>
    public static void Flush()
    {
        // The disk may be slow, so the settings stay readable and writable during the write.
        lock (writing)
        {
            string path;
            byte[] content;
            lock (gate)
            {
                saveIsDue = false;
                if (!changed) return;
                // Cleared under the same lock as the serialisation, so a change made during the
                // write sets it again and gets a save of its own.
                changed = false;
                path = FilePath;
                content = JsonSerializer.SerializeToUtf8Bytes(Values, form);
            }

            try
            {
                // Scripts store the key here with which the player reconnects to a server.
                SafeFile.Write(path, content, isPrivate: true);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                // Marks the values as changed again. The retry serialises memory afresh, so it
                // includes newer changes.
                lock (gate) SaveSoon();
                Log.Error($"The settings could not be saved: {FileProblem.Explain(exception, Folders.Lasting)}");
            }
        }
    }

    /// <summary>Saves pending changes and discards the values in memory, so that the next access reads the file.</summary>
    internal static void Reload()
    {
        Flush();
        lock (gate) loaded = null;
    }

    private static void Set<T>(string key, T value, Func<Content, Dictionary<string, T>> kind)
    {
        lock (gate)
        {
            var values = kind(Values);
            // An equal value of the same kind causes no write.
            if (values.TryGetValue(key, out var present) && EqualityComparer<T>.Default.Equals(present, value)) return;
            // Drops the key from the other kinds too: after setting 1 and then 0.5f for a key,
            // only the float is left, and GetInt returns its fallback.
            Remove(key);
            values[key] = value;
            SaveSoon();
        }
    }

    /// <summary>
    /// The single | evaluates all three calls; || would stop at the first dictionary that held the
    /// key.
    /// </summary>
    private static bool Remove(string key) => Values.Ints.Remove(key) | Values.Floats.Remove(key) | Values.Texts.Remove(key);

    private static void SaveSoon()
    {
        changed = true;
        // Later changes don't postpone a save: those at 0, 0.4 and 0.9 seconds are all written at
        // about 1 second.
        if (saveIsDue) return;
        saveIsDue = true;
        save.Change(delay, Timeout.InfiniteTimeSpan);
    }

    private static Content Load()
    {
        string path = FilePath;
        if (!File.Exists(path)) return new Content();
        try
        {
            var content = JsonSerializer.Deserialize<Content>(File.ReadAllBytes(path), form);
            // A dictionary absent from the file stays empty, but an explicit null replaces it and
            // is treated as damage, as is a file that holds just null.
            return content is { Ints: not null, Floats: not null, Texts: not null } ? content : throw new JsonException("a part is missing");
        }
        catch (JsonException exception)
        {
            string aside = path + ".damaged";
            // Moved away so that the next save can't overwrite it. A read error other than bad
            // JSON passes to the caller and leaves loaded null, so the next access tries again.
            File.Move(path, aside, overwrite: true);
            Log.Error($"The settings in {path} are damaged ({exception.Message}). They were set aside as {aside}, and the game starts without them.");
            return new Content();
        }
    }
}
