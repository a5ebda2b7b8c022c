/*
 * Flattens the stored objects depth first, then writes the structure of all objects and after it
 * all their values, the order in which TreeReader consumes them.
 */
namespace Engine.Assets;

/// <summary>Serializes a tree of game objects for <see cref="TreeReader"/>.</summary>
internal static class TreeWriter
{
    public static void Write(IEnumerable<StoredObject> roots, AssetWriter asset)
    {
        var to = new ValueWriter(asset);
        var all = new List<(StoredObject Object, int Parent)>();
        foreach (var root in roots) Collect(root, -1, all);
        // Number every part before any value is written, or a reference to a later object would be
        // stored as a link to an asset.
        foreach (var (item, _) in all)
        {
            to.AddPart(item.Identity);
            foreach (var component in item.Components) to.AddPart(component.Identity);
        }

        to.Data.WriteCount(all.Count);
        foreach (var (item, parent) in all)
        {
            to.WriteText(item.Name);
            // Shifted by one, so a root (-1) stores 0 and a child of object 2 stores 3.
            to.Data.WriteCount(parent + 1);
            to.Data.Write(item.IsActive);
            to.Data.Write((byte)item.Layer);
            to.WriteText(item.Tag);
            to.Data.WriteCount(item.Components.Count);
            foreach (var component in item.Components) to.WriteSchema(component.Type);
        }

        foreach (var (item, _) in all)
            foreach (var component in item.Components) to.WriteValues(component.Type, component.Values);
        to.Finish();
    }

    private static void Collect(StoredObject item, int parent, List<(StoredObject, int)> into)
    {
        // A parent gets its index before its children, as TreeReader rejects the reverse order.
        int index = into.Count;
        into.Add((item, parent));
        foreach (var child in item.Children) Collect(child, index, into);
    }
}
