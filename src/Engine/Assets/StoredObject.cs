namespace Engine.Assets;

/// <summary>An object as it is about to be packed: with the values that somebody set, and no others.</summary>
/// <param name="Identity">What references to the object hold.</param>
internal sealed record StoredObject(GameObject Identity, string Name)
{
    public bool IsActive { get; set; } = true;

    public int Layer { get; set; }

    public string Tag { get; set; } = "";

    /// <summary>The transform first.</summary>
    public List<StoredComponent> Components { get; } = [];

    public List<StoredObject> Children { get; } = [];

    /// <summary>Describes an object that exists, with everything below it.</summary>
    public static StoredObject Of(GameObject source)
    {
        var stored = new StoredObject(source, source.Name) { IsActive = source.ActiveSelf, Layer = source.Layer, Tag = source.Tag };
        foreach (var component in source.Components) stored.Components.Add(StoredComponent.Of(component));
        for (int i = 0; i < source.Transform.ChildCount; i++) stored.Children.Add(Of(source.Transform.GetChild(i).GameObject));
        return stored;
    }
}

/// <summary>A component as it is about to be packed.</summary>
internal sealed record StoredComponent(Component Identity, Type Type)
{
    public Dictionary<StoredMember, object?> Values { get; } = [];

    /// <summary>Describes a component that exists. Values that a new one has anyway are left out.</summary>
    public static StoredComponent Of(Component source)
    {
        var stored = new StoredComponent(source, source.GetType());
        var fresh = ComponentFactory.Create(stored.Type);
        foreach (var member in TypeModel.Of(stored.Type).Members)
        {
            if (member.GetValue(source) is var value && Equals(value, member.GetValue(fresh))) continue;
            stored.Values.Add(member, value);
            // Where one value of a place follows from another, that is no longer as a new one has it.
            if (fresh is Transform) member.SetValue(fresh, value);
        }

        return stored;
    }
}
