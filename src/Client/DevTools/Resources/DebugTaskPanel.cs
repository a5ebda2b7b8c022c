using Engine.Gui;
using Framework;

namespace KX.DevTools;

/// <summary>A list of load operations, whether finished, running or failed, with details of the selected one.</summary>
public abstract class DebugTaskPanel<T>(string kind) : DebugPanel where T : BaseTask
{
    private const float ListWidth = 600;

    /// <summary>The width of the column with the names, such as "Path", in the details of a load operation.</summary>
    protected const float NameWidth = 100;

    private readonly Table<T> table = new(
        Column<T>.Text(kind, static task => task.path),
        Column<T>.Numbers("Ref", static task => CountUsers(task), width: 60))
    {
        ColorOf = static task =>
            !task.isDone ? DebugStyles.Doubtful
            : task.isError ? DebugStyles.Failed
            : CountUsers(task) < 1 ? Color.Grey
            : DebugStyles.Good,
    };

    private Vector2 detailPosition;

    protected abstract IReadOnlyCollection<T> Tasks { get; }

    public override void OnGUI()
    {
        using var row = Immediate.Row(height: Immediate.Fill);
        using (Immediate.Column(ListWidth))
        {
            table.Draw(() => Tasks, () => Immediate.Label($"<b>{kind}({Tasks.Count})</b>"));
        }

        using var column = Immediate.Column();
        Immediate.Label("<b>Infomation</b>");
        using var box = Immediate.Box(height: Immediate.Fill);
        using var scroll = Immediate.Scroll(ref detailPosition);
        if (table.Selected is { } selected) DrawDetail(selected);
    }

    protected virtual void DrawDetail(T task)
    {
        DrawItem("Path", task.path, NameWidth);
        DrawItem("Ref", $"{CountUsers(task)}", NameWidth);
        if (task.isError) DrawItem("Error", task.error, NameWidth);
    }

    /// <summary>Returns the reference count without the reference of the asset or bundle manager itself.</summary>
    private static int CountUsers(T task) => task.refCount - 1;
}

/// <summary>The loaded assets, each with its asset bundle, the seconds since its last release, and how many seconds it is kept after that.</summary>
public sealed class DebugAssetPanel() : DebugTaskPanel<AssetTask>("Assets")
{
    protected override IReadOnlyCollection<AssetTask> Tasks => AssetMananger.taskes.Values;

    protected override void DrawDetail(AssetTask task)
    {
        base.DrawDetail(task);
        DrawItem("Type", $"{task.type}", NameWidth);
        DrawItem("LastUseTime", $"{Time.GameTime - task.lastUseTime:0.0}", NameWidth);
        DrawItem("CacheTime", $"{task.cacheTime}", NameWidth);
        if (task.bundleRequest is { } bundle) DrawItem("Bundle", bundle.path, NameWidth);
    }
}

/// <summary>The loaded asset bundles, each with its dependencies.</summary>
public sealed class DebugBundlePanel() : DebugTaskPanel<BundleTask>("Bundles")
{
    protected override IReadOnlyCollection<BundleTask> Tasks => BundleManager.taskes.Values;

    protected override void DrawDetail(BundleTask task)
    {
        base.DrawDetail(task);
        DrawItem("Deps", "", NameWidth);
        foreach (var needed in task.dependiences) DrawItem("", needed.path, NameWidth);
    }
}
