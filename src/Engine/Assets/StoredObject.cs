namespace Engine.Assets;

/// <summary>A game object to be serialized.</summary>
/// <param name="Identity">The instance by which other stored values refer to this object.</param>
internal sealed record StoredObject(GameObject Identity, string Name)
{
    public bool IsActive { get; set; } = true;

    public int Layer { get; set; }

    public string Tag { get; set; } = "";

    /// <summary>The components, beginning with the transform.</summary>
    public List<StoredComponent> Components { get; } = [];

    public List<StoredObject> Children { get; } = [];

    /// <summary>Describes an existing object with all its descendants.</summary>
    public static StoredObject Of(GameObject source)
    {
        var stored = new StoredObject(source, source.Name) { IsActive = source.ActiveSelf, Layer = source.Layer, Tag = source.Tag };
        foreach (var component in source.Components) stored.Components.Add(StoredComponent.Of(component));
        for (int i = 0; i < source.Transform.ChildCount; i++) stored.Children.Add(Of(source.Transform.GetChild(i).GameObject));
        return stored;
    }
}

/// <summary>A component to be serialized. Members without a value keep their default.</summary>
/// <param name="Identity">The instance that other stored values refer to.</param>
internal sealed record StoredComponent(Component Identity, Type Type)
{
    public Dictionary<StoredMember, object?> Values { get; } = [];

    /// <summary>Describes an existing component. Default values are left out.</summary>
    public static StoredComponent Of(Component source)
    {
        var stored = new StoredComponent(source, source.GetType());
        var fresh = ComponentFactory.Create(stored.Type);
        foreach (var member in TypeModel.Of(stored.Type).Members)
        {
            if (member.GetValue(source) is var value && Equals(value, member.GetValue(fresh))) continue;
            stored.Values.Add(member, value);
            // Properties of a transform can depend on each other, so apply each value before comparing the next one with its default.
            if (fresh is Transform) member.SetValue(fresh, value);
        }

        return stored;
    }
}
