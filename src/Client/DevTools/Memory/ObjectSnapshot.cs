using System.Text;
using Engine.Animation;
using Engine.Audio;
using Engine.Graphics;

namespace KX.DevTools;

/// <summary>The objects of one class that share a name and a description. In a difference between snapshots, count and size are changes.</summary>
/// <param name="Size">The estimated memory of the objects in bytes.</param>
internal sealed record SnapshotEntry(Type Type, string Name, string Desc, int Count, long Size);

/// <summary>All entries of a snapshot for objects of one class.</summary>
/// <param name="Size">The estimated memory of the objects in bytes.</param>
internal sealed record SnapshotGroup(Type Type, int Count, long Size, IReadOnlyList<SnapshotEntry> Entries);

/// <summary>A snapshot of the existing objects, grouped by class, name and description; or the difference between two snapshots.</summary>
internal sealed class ObjectSnapshot
{
    private ObjectSnapshot(double time, int count, long size, IEnumerable<SnapshotGroup> groups) =>
        (Time, Count, Size, Groups) = ((int)Math.Round(time), count, size, [.. groups.OrderByDescending(static group => Math.Abs(group.Size))]);

    /// <summary>The time of the snapshot, in seconds since the start of the game.</summary>
    public int Time { get; }

    public int Count { get; }

    public long Size { get; }

    /// <summary>The groups with the most memory first; in a difference between snapshots, those that have gained or lost the most.</summary>
    public IReadOnlyList<SnapshotGroup> Groups { get; }

    public static ObjectSnapshot Take(double time, IEnumerable<EngineObject> objects)
    {
        var entries = objects.GroupBy(static one => (Type: one.GetType(), one.Name, Desc: Describe(one)))
            .Select(static same => new SnapshotEntry(same.Key.Type, same.Key.Name, same.Key.Desc, same.Count(), same.Sum(static one => one.MemoryEstimate))).ToList();
        var groups = entries.GroupBy(static entry => entry.Type).Select(static group => new SnapshotGroup(group.Key, group.Sum(Count), group.Sum(Size), Sort(group)));
        return new ObjectSnapshot(time, entries.Sum(Count), entries.Sum(Size), groups);

        static int Count(SnapshotEntry entry) => entry.Count;
        static long Size(SnapshotEntry entry) => entry.Size;
    }

    /// <summary>Returns the changes since an older snapshot. Entries whose count hasn't changed are left out.</summary>
    public ObjectSnapshot Since(ObjectSnapshot older)
    {
        var before = older.Groups.ToDictionary(static group => group.Type);
        var now = Groups.ToDictionary(static group => group.Type);
        var changes = before.Keys.Union(now.Keys).Select(type => Compare(type, before.GetValueOrDefault(type), now.GetValueOrDefault(type)));
        return new ObjectSnapshot(Time, Count - older.Count, Size - older.Size, changes.Where(static group => group.Entries.Count > 0));
    }

    /// <summary>Returns a report in Markdown, with a table of entries for each class.</summary>
    /// <param name="form">Defines the columns of the tables.</param>
    public string ToMarkdown(Table<SnapshotEntry> form)
    {
        var text = new StringBuilder($"### Total:{Count} Objects ({DebugToolUtil.GetSizeString(Size)}) at {Time}s");
        foreach (var group in Groups)
        {
            text.Append($"\n----\n * {group.Count} {group.Type.FullName} ({DebugToolUtil.GetSizeString(group.Size)})\n\n");
            form.AppendMarkdown(text, group.Entries);
        }

        return text.ToString();
    }

    // ----------------------------------------------------------------------------------------------------------

    private static SnapshotGroup Compare(Type type, SnapshotGroup? before, SnapshotGroup? now)
    {
        var old = Entries(before).ToDictionary(static entry => (entry.Name, entry.Desc));
        var changes = new List<SnapshotEntry>();
        foreach (var entry in Entries(now))
        {
            if (!old.Remove((entry.Name, entry.Desc), out var same)) changes.Add(entry);
            else if (same.Count != entry.Count) changes.Add(entry with { Count = entry.Count - same.Count, Size = entry.Size - same.Size });
        }

        changes.AddRange(old.Values.Select(static gone => gone with { Count = -gone.Count, Size = -gone.Size }));
        return new SnapshotGroup(type, (now?.Count ?? 0) - (before?.Count ?? 0), (now?.Size ?? 0) - (before?.Size ?? 0), Sort(changes));
    }

    private static IReadOnlyList<SnapshotEntry> Entries(SnapshotGroup? group) => group?.Entries ?? [];

    private static SnapshotEntry[] Sort(IEnumerable<SnapshotEntry> entries) => [.. entries.OrderByDescending(static entry => Math.Abs(entry.Size))];

    /// <summary>Returns what tells objects of the same name apart, such as the length of a clip or the size of a texture.</summary>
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
