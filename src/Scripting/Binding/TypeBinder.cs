using Scripting.Native;

namespace Scripting.Binding;

/// <summary>Registers the script-visible members of one type with the Lua state. Called by generated code when the type is first used.</summary>
public sealed unsafe class TypeBinder
{
    private readonly BoundTypes types;
    private readonly nint lua;
    private readonly string name;

    // Stack indices of the Lua tables to which the members of the type are added.
    private readonly int methods;
    private readonly int getters;
    private readonly int setters;
    private readonly int classTable;
    private readonly int classGetters;
    private readonly int classSetters;
    private readonly int metatable;
    private readonly int classMetatable;
    private bool hasIndexer;

    internal TypeBinder(BoundTypes types, nint lua, string name)
    {
        (this.types, this.lua, this.name) = (types, lua, name);
        Lua.CheckStack(lua, 32);
        methods = NewTable();
        getters = NewTable();
        setters = NewTable();
        classTable = NewTable();
        classGetters = NewTable();
        classSetters = NewTable();
        metatable = NewMetatable();
        classMetatable = NewTable();
    }

    internal Type Type { get; private set; } = typeof(object);

    /// <summary>Sets the type to register, and inherits the members that base classes and interfaces expose. Must be called first.</summary>
    public void Is(Type type)
    {
        Type = type;
        foreach (var parent in types.ExposedParents(lua, type))
        {
            CopyKept(parent.Methods, methods);
            CopyKept(parent.Getters, getters);
            CopyKept(parent.Setters, setters);
            CopyKept(parent.Class, classTable);
            CopyKept(parent.ClassGetters, classGetters);
            CopyKept(parent.ClassSetters, classSetters);
        }
    }

    /// <param name="neededArguments">The arguments that the method declares as not null, as a bit mask of their indices. For error messages.</param>
    public void Method(string member, delegate*<LuaCall, int> call, uint neededArguments = 0) => SetFunction(methods, member, call, neededArguments);

    /// <summary>Adds a field or property; without a setter it is read-only for scripts.</summary>
    public void Property(string member, delegate*<LuaCall, int> get, delegate*<LuaCall, int> set)
    {
        SetAddress(getters, member, get);
        SetAddress(setters, member, set);
    }

    /// <inheritdoc cref="Method"/>
    public void Constructor(delegate*<LuaCall, int> call, uint neededArguments = 0) => SetFunction(classMetatable, "__call", call, neededArguments);

    /// <summary>
    /// Sets the functions that read and write elements by any key, for types like lists. They replace the look-up of members by name: to keep
    /// the methods, the getter has to return <see cref="LuaCall.ReturnMethod"/>. Also makes <c>pairs</c> iterate over the elements.
    /// </summary>
    public void Indexer(delegate*<LuaCall, int> get, delegate*<LuaCall, int> set)
    {
        hasIndexer = true;
        SetFunction(metatable, "__index", get);
        SetFunction(metatable, "__newindex", set);
        Texts.Push(lua, "__pairs");
        Lua.RawGetAt(lua, Lua.RegistryIndex, types.State.PairsKey);
        Lua.RawSet(lua, metatable);
    }

    /// <summary>Adds an operator by the name of its Lua metamethod, like "__add".</summary>
    public void Operator(string sign, delegate*<LuaCall, int> call) => SetFunction(metatable, sign, call);

    /// <inheritdoc cref="Method"/>
    public void ClassMethod(string member, delegate*<LuaCall, int> call, uint neededArguments = 0) => SetFunction(classTable, member, call, neededArguments);

    public void ClassProperty(string member, delegate*<LuaCall, int> get, delegate*<LuaCall, int> set)
    {
        SetAddress(classGetters, member, get);
        SetAddress(classSetters, member, set);
    }

    public void Constant(string member, LuaValue value) => Set(classTable, member, value);

    // ---- Types that members use ------------------------------------------------------------------------------

    /// <summary>Registers a delegate type: Lua functions convert to it, and scripts can call its instances.</summary>
    public void Callback<T>(Func<LuaFunction, T> make, delegate*<LuaCall, int> invoke) where T : class
    {
        CallbackType<T>.Make = make;
        types.AddCallback(typeof(T), invoke);
    }

    public void List<T>()
    {
        types.AddShape(typeof(List<T>), &ListMembers<T>.Bind);
        types.AddShape(typeof(T[]), &ListMembers<T>.Bind);
    }

    public void Map<TKey, TValue>() where TKey : notnull => types.AddShape(typeof(Dictionary<TKey, TValue>), &MapMembers<TKey, TValue>.Bind);

    internal BoundType Finish()
    {
        if (!hasIndexer)
        {
            Members.AddLookUp(lua, metatable, getters, name, methods);
            SetAccess(metatable, "__newindex", setters, &Entries.Set);
        }

        SetFunction(metatable, "__tostring", &ToText);
        if (Type.IsValueType) SetFunction(metatable, "__eq", &AreEqual);
        Set(metatable, "__metatable", false);

        SetAccess(classMetatable, "__index", classGetters, &Entries.Get);
        SetAccess(classMetatable, "__newindex", classSetters, &Entries.Set);
        Set(classMetatable, "__metatable", false);
        Lua.PushValue(lua, classMetatable);
        Lua.SetMetatable(lua, classTable);

        // Structs are stored in Lua and need no finalizer; boxed ones are objects with a finalizer.
        int objectMetatable = Type.IsValueType ? NewMetatable() : metatable;
        if (Type.IsValueType) Copy(metatable, objectMetatable);
        Texts.Push(lua, "__gc");
        Lua.PushClosure(lua, &Entries.Free, 0);
        Lua.RawSet(lua, objectMetatable);

        var bound = new BoundType
        {
            Methods = Keep(methods),
            Getters = Keep(getters),
            Setters = Keep(setters),
            Class = Keep(classTable),
            ClassGetters = Keep(classGetters),
            ClassSetters = Keep(classSetters),
            ObjectMetatable = Keep(objectMetatable),
            StructMetatable = Keep(metatable),
        };
        Lua.SetTop(lua, methods - 1);
        return bound;
    }

    private static int ToText(LuaCall call) => call.Return(call.Any(1)?.ToString() ?? "destroyed object");

    private static int AreEqual(LuaCall call)
    {
        Handle* one = Handle.At(call.Stack, 1), other = Handle.At(call.Stack, 2);
        bool areAlike = one != null && other != null && one->Kind != 0 && one->Kind == other->Kind;
        return call.Return(areAlike ? StructType.Get(one->Kind).AreEqual(one->Data, other->Data) : Equals(call.Any(1), call.Any(2)));
    }

    private int NewTable()
    {
        Lua.CreateTable(lua, 0, 0);
        return Lua.Top(lua);
    }

    /// <summary>Creates a metatable with "__index" as first entry: Lua looks it up most, and finds the first entry fastest.</summary>
    private int NewMetatable()
    {
        Lua.CreateTable(lua, 0, 16);
        int table = Lua.Top(lua);
        Set(table, "__index", false);
        return table;
    }

    private int Keep(int index)
    {
        Lua.PushValue(lua, index);
        return Lua.Reference(lua, Lua.RegistryIndex);
    }

    private void SetFunction(int table, string key, delegate*<LuaCall, int> call, uint neededArguments = 0)
    {
        Texts.Push(lua, key);
        Lua.PushPointer(lua, call);
        Lua.PushValue(lua, methods);
        Lua.PushInteger(lua, neededArguments);
        Lua.PushClosure(lua, &Entries.Call, 3);
        Lua.RawSet(lua, table);
    }

    private void SetAddress(int table, string key, delegate*<LuaCall, int> call)
    {
        Texts.Push(lua, key);
        // A missing setter also hides that of a base class.
        if (call == null) Lua.PushNil(lua);
        else Lua.PushPointer(lua, call);
        Lua.RawSet(lua, table);
    }

    private void SetAccess(int table, string key, int accessors, delegate* unmanaged[Cdecl]<nint, int> entry)
    {
        Texts.Push(lua, key);
        Members.Push(lua, entry, accessors, name, methods, table);
        Lua.RawSet(lua, table);
    }

    private void Set(int table, string key, LuaValue value)
    {
        Texts.Push(lua, key);
        value.Push(types.State, lua);
        Lua.RawSet(lua, table);
    }

    private void CopyKept(int key, int into)
    {
        Lua.RawGetAt(lua, Lua.RegistryIndex, key);
        Copy(Lua.Top(lua), into);
        Lua.Pop(lua, 1);
    }

    private void Copy(int from, int into)
    {
        Lua.PushNil(lua);
        while (Lua.Next(lua, from) != 0)
        {
            Lua.PushValue(lua, -2);
            Lua.Rotate(lua, -2, 1);
            Lua.RawSet(lua, into);
        }
    }
}
