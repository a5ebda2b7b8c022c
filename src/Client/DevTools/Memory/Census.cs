using System.Text;
using Engine.Animation;
using Engine.Audio;
using Engine.Graphics;

namespace KX.DevTools;

/// <summary>The objects of one class that share a name and a description; in a difference, how many more there are than before.</summary>
internal sealed record CensusEntry(Type Type, string Name, string Desc, int Count, long Size);

/// <summary>All entries of one class.</summary>
internal sealed record CensusGroup(Type Type, int Count, long Size, IReadOnlyList<CensusEntry> Entries);

/// <summary>Which objects there were at one moment, by class, name and description; or what changed between two such moments.</summary>
internal sealed class Census
{
    private Census(double time, int count, long size, IEnumerable<CensusGroup> groups) =>
        (Time, Count, Size, Groups) = ((int)Math.Round(time), count, size, [.. groups.OrderByDescending(static group => Math.Abs(group.Size))]);

    /// <summary>Seconds since the start.</summary>
    public int Time { get; }

    public int Count { get; }

    public long Size { get; }

    /// <summary>Those with the most memory first, won or lost.</summary>
    public IReadOnlyList<CensusGroup> Groups { get; }

    public static Census Take(double time, IEnumerable<EngineObject> objects)
    {
        var entries = objects.GroupBy(static one => (Type: one.GetType(), one.Name, Desc: Describe(one)))
            .Select(static same => new CensusEntry(same.Key.Type, same.Key.Name, same.Key.Desc, same.Count(), same.Sum(static one => one.MemoryEstimate))).ToList();
        var groups = entries.GroupBy(static entry => entry.Type).Select(static group => new CensusGroup(group.Key, group.Sum(Count), group.Sum(Size), Sort(group)));
        return new Census(time, entries.Sum(Count), entries.Sum(Size), groups);

        static int Count(CensusEntry entry) => entry.Count;
        static long Size(CensusEntry entry) => entry.Size;
    }

    /// <summary>What is more here than in an older one, and what is less. Entries with as many objects as before are left out.</summary>
    public Census Since(Census older)
    {
        var before = older.Groups.ToDictionary(static group => group.Type);
        var now = Groups.ToDictionary(static group => group.Type);
        var changes = before.Keys.Union(now.Keys).Select(type => Compare(type, before.GetValueOrDefault(type), now.GetValueOrDefault(type)));
        return new Census(Time, Count - older.Count, Size - older.Size, changes.Where(static group => group.Entries.Count > 0));
    }

    /// <summary>A report in Markdown.</summary>
    public string Write(Table<CensusEntry> form)
    {
        var text = new StringBuilder($"### Total:{Count} Objects ({DebugToolUtil.GetSizeString(Size)}) at {Time}s");
        foreach (var group in Groups)
        {
            text.Append($"\n----\n * {group.Count} {group.Type.FullName} ({DebugToolUtil.GetSizeString(group.Size)})\n\n");
            form.Save(text, group.Entries);
        }

        return text.ToString();
    }

    // ----------------------------------------------------------------------------------------------------------

    private static CensusGroup Compare(Type type, CensusGroup? before, CensusGroup? now)
    {
        var old = Entries(before).ToDictionary(static entry => (entry.Name, entry.Desc));
        var changes = new List<CensusEntry>();
        foreach (var entry in Entries(now))
        {
            if (!old.Remove((entry.Name, entry.Desc), out var same)) changes.Add(entry);
            else if (same.Count != entry.Count) changes.Add(entry with { Count = entry.Count - same.Count, Size = entry.Size - same.Size });
        }

        changes.AddRange(old.Values.Select(static gone => gone with { Count = -gone.Count, Size = -gone.Size }));
        return new CensusGroup(type, (now?.Count ?? 0) - (before?.Count ?? 0), (now?.Size ?? 0) - (before?.Size ?? 0), Sort(changes));
    }

    private static IReadOnlyList<CensusEntry> Entries(CensusGroup? group) => group?.Entries ?? [];

    private static CensusEntry[] Sort(IEnumerable<CensusEntry> entries) => [.. entries.OrderByDescending(static entry => Math.Abs(entry.Size))];

    /// <summary>What tells objects of one name apart.</summary>
    private static string Describe(EngineObject one) => one switch
    {
        AnimationClip clip => $"{clip.Length:0.00}s",
        AudioClip clip => $"{clip.Length:0.00}s",
        Material material => material.Shader.OrNull()?.Name ?? "",
        Mesh mesh => $"{mesh.VertexCount}vs",
        RenderTexture texture => $"{texture.Format} {texture.Width}x{texture.Height}",
        Texture2D texture => $"{texture.Format} {texture.Width}x{texture.Height}",
        CubeTexture texture => $"{texture.Format} {texture.Width}x{texture.Height}x{texture.MipCount}",
        _ => "",
    };
}
