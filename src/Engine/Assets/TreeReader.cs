using Engine.Animation;

namespace Engine.Assets;

/// <summary>Deserializes a tree of inactive game objects: first creates all objects and components, then sets their values.</summary>
internal sealed class TreeReader
{
    private readonly ValueReader values;
    private readonly Item[] items;
    private readonly GameObject[] objects;
    private readonly List<EngineObject?> parts = [];
    private int built;
    private int filled;
    private int nextPart;

    /// <summary>Reads the structure of a serialized tree of game objects. Can run on any thread.</summary>
    public TreeReader(AssetData data)
    {
        values = new ValueReader(data.Reader, data.Source) { Parts = parts };
        items = new Item[data.Reader.ReadLength()];
        objects = new GameObject[items.Length];
        for (int i = 0; i < items.Length; i++) items[i] = ReadItem(i);
    }

    /// <summary>The objects without a parent, as far as they have been created.</summary>
    public List<GameObject> Roots { get; } = [];

    /// <summary>Compiles the functions that copy the tree's components, so that the first copy doesn't have to wait for that.</summary>
    public void PrepareCopies()
    {
        foreach (var item in items)
            foreach (var shape in item.Components)
                if (shape.Type is { } type) TypeModel.Of(type).PrepareCopy();
    }

    /// <summary>Continues to create the game objects until all are complete or the budget is spent. Returns true when they are complete.</summary>
    public bool Build(IReadOnlyList<EngineObject?> links, LoadBudget budget)
    {
        values.Links = links;
        while (built < items.Length)
        {
            if (budget.IsSpent) return false;
            BuildNext();
        }

        while (filled < items.Length)
        {
            if (budget.IsSpent) return false;
            FillNext();
        }

        return true;
    }

    public void BuildNext()
    {
        var item = items[built];
        var made = new GameObject(item.Name, Create(item.Components[0]) as Transform ?? new Transform()) { Layer = item.Layer, Tag = item.Tag };
        if (!item.IsActive) made.SetActive(false);
        parts.Add(made);
        parts.Add(made.Transform);
        for (int i = 1; i < item.Components.Length; i++)
        {
            var component = Create(item.Components[i]);
            if (component is not null) made.AttachComponent(component);
            parts.Add(component);
        }

        if (item.Parent < 0) Roots.Add(made);
        else made.Transform.AttachInactive(objects[item.Parent].Transform);
        objects[built++] = made;
    }

    private void FillNext()
    {
        nextPart++;
        foreach (var shape in items[filled].Components) shape.ReadValues(parts[nextPart++], values);
        filled++;
    }

    /// <summary>Prepares reflection data and compiled code of a component type on the loading thread, so that the main thread doesn't wait.</summary>
    private static void Prepare(Type type)
    {
        HookTable.Of(type);
        ComponentFactory.Prepare(type);
        AnimationEventCalls.Prepare(type);
    }

    private Component? Create(StoredSchema shape)
    {
        if (shape.Type is null) return null;
        try
        {
            return ComponentFactory.Create(shape.Type);
        }
        catch (Exception exception)
        {
            Log.Error($"{values.Source}: a {shape.Type.Name} can't be created: {exception.Message}");
            return null;
        }
    }

    private Item ReadItem(int index)
    {
        string name = values.ReadText() ?? "";
        int parent = values.Data.ReadCount() - 1;
        if (parent >= index) throw new InvalidDataException("An object is stored before its parent.");
        bool isActive = values.Data.ReadBool();
        int layer = values.Data.ReadByte();
        string tag = values.ReadText() ?? "";
        var components = new StoredSchema[Math.Max(1, values.Data.ReadLength())];
        for (int i = 0; i < components.Length; i++)
        {
            components[i] = values.ReadSchema();
            if (components[i].Type is { } type) Prepare(type);
        }

        return new Item(name, parent, isActive, layer, tag, components);
    }

    private readonly record struct Item(string Name, int Parent, bool IsActive, int Layer, string Tag, StoredSchema[] Components);
}
