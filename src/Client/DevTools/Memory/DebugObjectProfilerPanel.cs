/*
 * TakeSample collects the live objects of chosen types into a snapshot and stores it with its
 * difference to the one before. OnGUI lists the snapshots on the left and shows the selected one
 * on the right, either whole or as that difference. The right side has two views, switched by the
 * selected type: a few entries of each group, or the full table of one group. Save writes
 * whichever of snapshot or difference is shown to a Markdown file, with all its groups.
 */
using Engine.Animation;
using Engine.Assets;
using Engine.Audio;
using Engine.Graphics;
using Engine.Gui;
using Engine.UI.Fonts;

namespace KX.DevTools;

/// <summary>Takes snapshots of the existing game objects and assets with their memory, and shows the differences between them.</summary>
public sealed class DebugObjectProfilerPanel : DebugPanel
{
    private const int MaxInShort = 5;

    /// <summary>
    /// Objects of derived types are included too, because TakeSample tests with IsInstanceOfType.
    /// </summary>
    private static readonly Type[] showTypes =
    [
        typeof(AnimationClip), typeof(Bundle), typeof(AudioClip), typeof(Font), typeof(GameObject), typeof(Shader), typeof(Material), typeof(Mesh), typeof(Texture),
    ];

    private readonly Table<SnapshotEntry> table = new(
        Column<SnapshotEntry>.Text("Name", static entry => entry.Name),
        Column<SnapshotEntry>.Text("Desc", static entry => entry.Desc, 300),
        Column<SnapshotEntry>.Numbers("Count", static entry => entry.Count, width: 80),
        Column<SnapshotEntry>.Numbers("Size", static entry => entry.Size, static entry => DebugToolUtil.GetSizeString(entry.Size)));

    /// <summary>Each snapshot with its difference to the previous one. The first has itself in place of a difference.</summary>
    private readonly List<(ObjectSnapshot Census, ObjectSnapshot Change)> timeSamples = [];

    /// <summary>
    /// Index into timeSamples, or -1 before the first sample. Samples are only ever appended, so an
    /// index once set stays valid.
    /// </summary>
    private int selected = -1;
    private bool compare = true;
    /// <summary>
    /// The type whose group is shown in full, or null for the short view of all groups. It is kept
    /// when another snapshot is selected.
    /// </summary>
    private Type? selectedType;
    private Vector2 listPosition;
    private Vector2 contentPosition;

    public override void OnGUI()
    {
        using var row = Immediate.Row(height: Immediate.Fill);
        using (Immediate.Column(DebugStyles.NamesWidth))
        {
            if (Immediate.Button("Take Sample", height: DebugStyles.ButtonHeight)) TakeSample();
            using var box = Immediate.Box(height: Immediate.Fill);
            foreach (var (index, rect) in Immediate.Rows(ref listPosition, timeSamples.Count, rowHeight: 22))
            {
                var snapshot = timeSamples[index].Census;
                // Drawn before the button, so that the highlight lies beneath the row's text.
                if (index == selected) Immediate.Label(rect, "", DebugStyles.Selected);
                if (Immediate.Button(rect, $"{snapshot.Count} Objects ({DebugToolUtil.GetSizeString(snapshot.Size)}) at {snapshot.Time}s", DebugStyles.Line)) selected = index;
            }
        }

        if (selected < 0) return;
        using var column = Immediate.Column();
        var shown = compare ? timeSamples[selected].Change : timeSamples[selected].Census;
        using (Immediate.Row())
        {
            compare = Immediate.Toggle(compare, "<b>Compare With Previous Sample</b>", Immediate.Fill);
            if (Immediate.Button("Save", 80)) SaveTimeSample(shown, compare);
        }

        // No group matches a null type, nor a type that is absent from this snapshot or
        // difference; both cases fall through to the short view.
        if (shown.Groups.FirstOrDefault(group => group.Type == selectedType) is { } detail)
        {
            DrawHeading(detail, "All", null);
            table.Draw(detail.Entries);
            return;
        }

        using var scroll = Immediate.Scroll(ref contentPosition);
        foreach (var group in shown.Groups) DrawInShort(group);
    }

    public void TakeSample()
    {
        var found = new List<EngineObject>();
        LiveObjects.Collect(found);
        var snapshot = ObjectSnapshot.Take(Time.RealTime, found.Where(static one => showTypes.Any(type => type.IsInstanceOfType(one))));
        // The previous snapshot is read before the new one is appended, so [^1] is still the older
        // one. The difference is taken between whole snapshots, not between changes: the third
        // sample is compared with the second.
        timeSamples.Add((snapshot, timeSamples.Count > 0 ? snapshot.Since(timeSamples[^1].Census) : snapshot));
        selected = timeSamples.Count - 1;
    }

    private void SaveTimeSample(ObjectSnapshot snapshot, bool isCompared)
    {
        // The folder and file name are joined without a separator, so debugDir has to end with
        // one. The suffix keeps a snapshot and a difference saved in the same second apart.
        string file = $"{debugDir}ObjectProfiler_{DateTime.Now:yyyyMMdd_HHmmss}{(isCompared ? "_Compare" : "")}.md";
        File.WriteAllText(file, snapshot.ToMarkdown(table));
        Application.OpenAddress(file);
    }

    private void DrawInShort(SnapshotGroup group)
    {
        DrawHeading(group, "Detail", group.Type);
        using var box = Immediate.Box();
        // A group of 40 entries shows its first 5 here, while its heading still gives the totals
        // of all 40.
        foreach (var entry in group.Entries.Take(MaxInShort))
        {
            using var row = Immediate.Row();
            Immediate.Label(entry.Name, Immediate.Fill, style: DebugStyles.Line);
            Immediate.Label(entry.Desc, 300, style: DebugStyles.Line);
            Immediate.Label($"{entry.Count}", 80, style: DebugStyles.Number);
            Immediate.Label(DebugToolUtil.GetSizeString(entry.Size), 100, style: DebugStyles.Number);
        }
    }

    /// <summary>
    /// A click stores the next type, which decides the view: the short view passes the group's own
    /// type to open it, the full view passes null to go back.
    /// </summary>
    private void DrawHeading(SnapshotGroup group, string button, Type? next)
    {
        using var row = Immediate.Row();
        Immediate.Label($"<b>{group.Count} {group.Type.Name} ({DebugToolUtil.GetSizeString(group.Size)})</b>", Immediate.Fill);
        if (Immediate.Button(button, 80)) selectedType = next;
    }
}
