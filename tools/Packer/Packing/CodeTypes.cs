using System.Reflection;

namespace Packer.Packing;

/// <summary>The types that source files can refer to: components and data assets of the engine and the game's built assemblies.</summary>
internal sealed class CodeTypes
{
    private static readonly string[] modules = ["Addons", "Startup", "Client"];

    private readonly ILookup<string, Type> byName;

    /// <summary>Loads the game's assemblies, and collects their types and those of the engine.</summary>
    /// <param name="folder">The folder of the game's built assemblies, some of which may be missing.</param>
    public CodeTypes(string folder)
    {
        var types = FilesIn(folder).Select(file => Assembly.LoadFrom(file)).Prepend(typeof(EngineObject).Assembly)
            .SelectMany(static assembly => assembly.GetTypes()).Where(CanBeNamed).ToList();
        byName = types.Select(type => (Name: NameOf(type), Type: type))
            .Concat(types.Select(type => (Name: FullNameOf(type), Type: type)))
            .Concat(types.Select(type => (Name: $"{type.Assembly.GetName().Name}:{FullNameOf(type)}", Type: type)))
            .ToLookup(static entry => entry.Name, static entry => entry.Type);
    }

    public static IEnumerable<string> FilesIn(string folder) =>
        modules.Select(module => Path.Combine(folder, module + ".dll")).Where(File.Exists);

    /// <summary>Finds a type by its name, which may include the namespace and the assembly. Null with an error message when none or several match.</summary>
    /// <param name="kind">The type itself or a base class of it.</param>
    public Type? Find(string name, Type kind, out string error)
    {
        var found = byName[name].Where(type => type.IsAssignableTo(kind)).Distinct().ToList();
        error = found.Count switch
        {
            1 => "",
            0 => $"there is no {kind.Name} called {name}{NearestName.Hint(name, byName.SelectMany(static types => types).Where(type => type.IsAssignableTo(kind)).Select(NameOf))}",
            _ => $"{name} may be {string.Join(" or ", found.Select(static type => $"{type.Assembly.GetName().Name}:{FullNameOf(type)}"))}: write the whole name.",
        };
        return found.Count == 1 ? found[0] : null;
    }

    /// <summary>Whether the stored members of a type are the same as when the digest was created.</summary>
    public bool StillStores(NamedDigest type) => StoredTypeNames.Find(type.Name) is { } found && TypeDigest.Of(found) == type;

    private static string NameOf(Type type) => type.IsNested ? $"{type.DeclaringType!.Name}.{type.Name}" : type.Name;

    private static string FullNameOf(Type type) => type.FullName!.Replace('+', '.');

    private static bool CanBeNamed(Type type) =>
        !type.IsAbstract && !type.IsGenericTypeDefinition
        && (type.IsSubclassOf(typeof(Component)) || type.IsSubclassOf(typeof(DataAsset)));
}
