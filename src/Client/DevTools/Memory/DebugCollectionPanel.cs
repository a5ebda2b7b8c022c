/*
 * Lists the collections that CollectionSearch finds from active behaviours and static fields, and
 * sets their present counts against those at the search. The table stays empty until
 * RefreshCollections has run once.
 */
using Engine.Gui;

namespace KX.DevTools;

/// <summary>The growth of the game's collections since the last refresh. A collection that keeps growing may be a memory leak.</summary>
public sealed class DebugCollectionPanel : DebugPanel
{
    private readonly Table<CollectionInfo> table = new(
        Column<CollectionInfo>.Text("Name", static info => info.Name),
        Column<CollectionInfo>.Numbers("Init", static info => info.InitCount),
        Column<CollectionInfo>.Numbers("Increase", static info => info.IncreaseCount),
        Column<CollectionInfo>.Numbers("Current", static info => info.CurrentCount))
    {
        SortedBy = 2,
    };

    private List<CollectionInfo> collections = [];

    public override void OnGUI()
    {
        if (Immediate.Button("Refresh Collections", height: DebugStyles.ButtonHeight)) RefreshCollections();
        // A collection that is empty or already garbage collected counts 0 and is left out. One
        // that shrank from 10 to 4 stays, with an increase of -6.
        table.Draw(() => collections.Where(static info => info.CurrentCount > 0));
    }

    public void RefreshCollections()
    {
        var components = new List<Behaviour>();
        LiveObjects.Collect(components);
        // The search creates new infos that count anew, so growth starts again at 0.
        collections = CollectionSearch.Run(components.Where(static component => component.GameObject.ActiveInHierarchy));
    }
}
