namespace Scripting.Binding;

/// <summary>A C# type as one state knows it: the tables behind its objects and its class, by their keys in the registry.</summary>
internal sealed class BoundType
{
    /// <summary>Inherited ones are copied in, so that one look finds all.</summary>
    public int Methods { get; init; }

    /// <summary>The addresses of what reads fields and properties, by name.</summary>
    public int Getters { get; init; }

    public int Setters { get; init; }

    /// <summary>What scripts see under the type's name; it holds class-wide methods and constants itself.</summary>
    public int Class { get; init; }

    public int ClassGetters { get; init; }

    public int ClassSetters { get; init; }

    /// <summary>For objects, whose handles tell when Lua throws them away.</summary>
    public int ObjectMetatable { get; init; }

    /// <summary>For structs that live in Lua.</summary>
    public int StructMetatable { get; init; }
}
