using System.Collections;
using System.Reflection;
using System.Runtime.Loader;

namespace KX.DevTools;

/// <summary>A collection, the path of fields by which it was found, and its growth since then. Keeps only a weak reference to it.</summary>
public sealed class CollectionInfo
{
    private readonly WeakReference<object> collection;
    private readonly Func<object, int> count;

    internal CollectionInfo(string name, object collection, Func<object, int> count)
    {
        (this.collection, this.count) = (new WeakReference<object>(collection), count);
        (Name, InitCount) = (name, count(collection));
    }

    public string Name { get; }

    internal int InitCount { get; }

    internal int CurrentCount => collection.TryGetTarget(out object? found) ? count(found) : 0;

    internal int IncreaseCount => CurrentCount - InitCount;
}

/// <summary>Finds the collections that components, and static fields of our own assemblies, lead to; not those within other collections.</summary>
internal sealed class CollectionSearch
{
    private const BindingFlags Own = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly MethodInfo countOf = typeof(CollectionSearch).GetMethod(nameof(CountOf), BindingFlags.NonPublic | BindingFlags.Static)!;

    private readonly Dictionary<Type, (FieldInfo[] Fields, Func<object, int>? Count)> known = [];
    private readonly HashSet<object> seen = new(ReferenceEqualityComparer.Instance);
    private readonly Queue<(object Found, string Name)> queue = [];
    private readonly List<CollectionInfo> found = [];

    public static List<CollectionInfo> Run(IEnumerable<Component> components)
    {
        var search = new CollectionSearch();
        foreach (var component in components) search.Add(component, $"{component.GetType().Name}({component.GameObject.Name})");
        foreach (var type in OwnAssemblies().SelectMany(static assembly => assembly.GetTypes()).Where(static type => !type.ContainsGenericParameters))
            foreach (var field in type.GetFields(Own | BindingFlags.Static)) search.AddField(field, null, type.Name);
        search.SearchQueued();
        return search.found;
    }

    /// <summary>Finds all collections that fields of the queued objects lead to. Breadth-first, to name each by its shortest path.</summary>
    private void SearchQueued()
    {
        while (queue.TryDequeue(out var next))
        {
            var (fields, count) = GetLayout(next.Found.GetType());
            if (count is not null) found.Add(new CollectionInfo(next.Name, next.Found, count));
            else foreach (var field in fields) AddField(field, next.Found, next.Name);
        }
    }

    private void AddField(FieldInfo field, object? owner, string name)
    {
        if (!field.IsLiteral && !IsIgnored(field.FieldType)) Add(field.GetValue(owner), $"{name}.{NameOf(field)}");
    }

    private void Add(object? value, string name)
    {
        if (value is not (null or string or MemberInfo or Assembly or Module) && seen.Add(value)) queue.Enqueue((value, name));
    }

    private (FieldInfo[] Fields, Func<object, int>? Count) GetLayout(Type type)
    {
        if (!known.TryGetValue(type, out var answer)) known[type] = answer = (FieldsOf(type), GetCounter(type));
        return answer;
    }

    private static FieldInfo[] FieldsOf(Type type)
    {
        var fields = new List<FieldInfo>();
        for (var level = type; level is not null; level = level.BaseType) fields.AddRange(level.GetFields(Own | BindingFlags.Instance));
        return [.. fields.Where(static field => !IsIgnored(field.FieldType))];
    }

    /// <summary>Returns a function that counts the elements of a collection or array; null for other types, and for structs.</summary>
    private static Func<object, int>? GetCounter(Type type)
    {
        if (type.IsValueType) return null;
        if (typeof(ICollection).IsAssignableFrom(type)) return static found => ((ICollection)found).Count;
        // Sets don't implement ICollection.
        var counted = Array.Find(type.GetInterfaces(), static one => one.IsGenericType && one.GetGenericTypeDefinition() == typeof(IReadOnlyCollection<>));
        return counted is null ? null : countOf.MakeGenericMethod(counted.GenericTypeArguments).CreateDelegate<Func<object, int>>();
    }

    private static int CountOf<T>(object found) => ((IReadOnlyCollection<T>)found).Count;

    private static bool IsIgnored(Type type) => type.IsPrimitive || type.IsEnum || type.IsPointer || type.IsFunctionPointer || type == typeof(decimal) || type == typeof(string);

    /// <summary>Returns the name of a field; for the backing field of a property, that of the property.</summary>
    private static string NameOf(FieldInfo field) => field.Name is ['<', .. var rest] ? rest[..rest.IndexOf('>')] : field.Name;

    private static IEnumerable<Assembly> OwnAssemblies()
    {
        var engine = typeof(EngineObject).Assembly;
        return AssemblyLoadContext.GetLoadContext(engine)!.Assemblies
            .Where(assembly => assembly == engine || Array.Exists(assembly.GetReferencedAssemblies(), used => used.Name == engine.GetName().Name));
    }
}
