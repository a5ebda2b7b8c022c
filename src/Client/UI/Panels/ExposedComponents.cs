namespace KX.Manager;

/// <summary>The client's component types that scripts can use, by their class names. Those of the engine are not included.</summary>
internal static class ExposedComponents
{
    private static readonly Lazy<ILookup<string, Type>> known = new(static () =>
        typeof(ExposedComponents).Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(Component)) && !type.IsAbstract && type.IsDefined(typeof(ExposedAttribute), inherit: false))
            .ToLookup(static type => type.Name));

    public static Type? Find(string className) => known.Value[className].FirstOrDefault();
}
