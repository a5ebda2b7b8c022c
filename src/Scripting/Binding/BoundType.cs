namespace Scripting.Binding;

/// <summary>The Lua tables that represent a C# type in one state, as registry keys.</summary>
internal sealed class BoundType
{
    /// <summary>Registry key of the table with the type's methods by name. Inherited ones are copied in, so that a single look-up finds all.</summary>
    public int Methods { get; init; }

    /// <summary>Registry key of the table that maps the names of fields and properties to the addresses of their getters.</summary>
    public int Getters { get; init; }

    public int Setters { get; init; }

    /// <summary>Registry key of the table that scripts see under the type's name, with the static methods and constants.</summary>
    public int Class { get; init; }

    public int ClassGetters { get; init; }

    public int ClassSetters { get; init; }

    /// <summary>Registry key of the metatable of objects, whose finalizer frees the object's slot.</summary>
    public int ObjectMetatable { get; init; }

    /// <summary>Registry key of the metatable of structs, whose data is stored in Lua.</summary>
    public int StructMetatable { get; init; }
}
