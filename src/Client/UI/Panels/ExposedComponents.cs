namespace KX.Manager;

/// <summary>The component types that scripts can use, by their class names. Those of the client come first, then add-ons and engine.</summary>
internal static class ExposedComponents
{
    private static readonly Lazy<ILookup<string, Type>> known = new(static () =>
        new[] { typeof(ExposedComponents).Assembly, typeof(Addons.Tweens.PathAnimation).Assembly, typeof(Component).Assembly }
            .SelectMany(static assembly => assembly.GetTypes())
            .Where(static type => type.IsSubclassOf(typeof(Component)) && !type.IsAbstract && type.IsDefined(typeof(ExposedAttribute), inherit: false))
            .ToLookup(static type => type.Name));

    public static Type? Find(string className) => known.Value[className].FirstOrDefault();
}
