/*
 * Creates one shared instance of each concrete kind on first use, and looks it up by extension,
 * ignoring case.
 */
namespace Packer.Sources;

/// <summary>Finds the <see cref="SourceKind"/> of a file by its extension.</summary>
internal static class SourceKinds
{
    /// <summary>
    /// Kinds need a constructor without arguments, and two kinds with the same extension make
    /// ToDictionary throw.
    /// </summary>
    private static readonly Dictionary<string, SourceKind> byExtension = (
        from type in typeof(SourceKinds).Assembly.GetTypes()
        where type.IsSubclassOf(typeof(SourceKind)) && !type.IsAbstract
        let kind = (SourceKind)Activator.CreateInstance(type)!
        from extension in kind.Extensions
        select (extension, kind)).ToDictionary(StringComparer.OrdinalIgnoreCase);

    public static SourceKind? Find(string path) => byExtension.GetValueOrDefault(Path.GetExtension(path));
}
