using Scripting.Native;

namespace Scripting.Binding;

/// <summary>The types available to scripts of one state. Each is bound when it is first needed.</summary>
internal sealed unsafe class BoundTypes(LuaState state)
{
    private readonly Dictionary<string, nint> exposed = [];
    private readonly Dictionary<string, string> shortNames = [];
    private readonly HashSet<string> namespaces = [];
    private readonly Dictionary<Type, nint> shapes = [];
    private readonly Dictionary<Type, nint> callbacks = [];
    private readonly Dictionary<Type, BoundType> bound = [];
    private readonly Dictionary<string, BoundType> boundByPath = [];
    private readonly Dictionary<nint, Type> typeOfClass = [];
    private readonly List<int> structMetatables = [];

    public LuaState State => state;

    /// <summary>Registers a type under its full name, and also under its short name if that is given.</summary>
    public void Add(string path, string? shortName, delegate*<TypeBinder, void> bind)
    {
        exposed[path] = (nint)bind;
        if (shortName is not null) shortNames[shortName] = path;
        for (int dot = path.LastIndexOf('.'); dot > 0 && namespaces.Add(path[..dot]); dot = path.LastIndexOf('.', dot - 1))
        {
        }
    }

    /// <summary>Registers a function that adds the members of a list, array or dictionary type for scripts.</summary>
    public void AddShape(Type type, delegate*<TypeBinder, void> bind) => shapes[type] = (nint)bind;

    /// <summary>Makes a delegate type callable from scripts.</summary>
    /// <param name="invoke">Calls an instance with the script's arguments.</param>
    public void AddCallback(Type type, delegate*<LuaCall, int> invoke) => callbacks[type] = (nint)invoke;

    // ---- Objects and structs ---------------------------------------------------------------------------------

    public void PushMetatable(nint lua, Type type) => PushKept(lua, Get(lua, type).ObjectMetatable);

    public void PushMetatable(nint lua, StructType type)
    {
        while (structMetatables.Count <= type.Number) structMetatables.Add(0);
        if (structMetatables[type.Number] == 0) structMetatables[type.Number] = Get(lua, type.Type).StructMetatable;
        PushKept(lua, structMetatables[type.Number]);
    }

    /// <summary>
    /// Returns the types from which a type inherits members: all exposed interfaces, then
    /// the nearest exposed base class. Later ones take precedence.
    /// </summary>
    public List<BoundType> ExposedParents(nint lua, Type type)
    {
        var parents = new List<BoundType>();
        foreach (var parent in type.GetInterfaces())
            if (exposed.ContainsKey(PathOf(parent))) parents.Add(Get(lua, parent));

        var ancestor = type.BaseType;
        while (ancestor is not null && !exposed.ContainsKey(PathOf(ancestor))) ancestor = ancestor.BaseType;
        if (ancestor is not null) parents.Add(Get(lua, ancestor));
        return parents;
    }

    // ---- Names -----------------------------------------------------------------------------------------------

    public void PushClass(nint lua, Type type) => PushKept(lua, Get(lua, type).Class);

    public Type? GetClass(nint lua, int index) =>
        Lua.TypeOf(lua, index) == LuaType.Table ? typeOfClass.GetValueOrDefault(Lua.ToPointer(lua, index)) : null;

    /// <summary>
    /// Looks up a name that is no field or property, and pushes the method, type or namespace. An unknown name is nil in a namespace, and an
    /// error in a class or object.
    /// </summary>
    public int GetOther(nint lua)
    {
        if (Members.TryPushMethod(lua)) return 1;
        if (Lua.TypeOf(lua, 1) is not (LuaType.Table or LuaType.UserData)) throw new LuaArgumentException(0, "only objects, classes and namespaces have members");
        string owner = Texts.Get(lua, Lua.Upvalue(Members.Owner));
        string key = Reader.Get(state, lua, 2)?.ToString() ?? "nil";
        if (IsObject(lua)) throw new LuaArgumentException(0, $"{owner} has no '{key}' that scripts can reach");

        string path = owner.Length == 0 ? key : $"{owner}.{key}";
        if (!TryPushName(lua, path))
        {
            if (exposed.ContainsKey(owner)) throw new LuaArgumentException(0, $"{owner} has no static member '{key}' that scripts can reach");
            Lua.PushNil(lua);
            return 1;
        }

        Lua.PushValue(lua, 2);
        Lua.PushValue(lua, -2);
        Lua.RawSet(lua, 1);
        return 1;
    }

    public int SetOther(nint lua) =>
        throw new LuaArgumentException(0, $"{Texts.Get(lua, Lua.Upvalue(Members.Owner))} has no '{Reader.Get(state, lua, 2)}' that scripts can set");

    /// <summary>Whether a full or short name belongs to a type or a namespace.</summary>
    public bool IsName(string path) => shortNames.ContainsKey(path) || exposed.ContainsKey(path) || namespaces.Contains(path);

    /// <summary>Whether a type or namespace contains a type, namespace or static member of that name.</summary>
    public bool HasName(string owner, string name)
    {
        if (shortNames.TryGetValue(owner, out string? full)) owner = full;
        if (IsName($"{owner}.{name}")) return true;
        using var call = new ScriptCall(state);
        return exposed.ContainsKey(owner) && TryPushName(state.Handle, owner)
            && (Has(state.Handle, boundByPath[owner].Class, name) || Has(state.Handle, boundByPath[owner].ClassGetters, name));
    }

    /// <summary>Gives the table on top of the stack a metatable that finds the types and namespaces below a path.</summary>
    public void OpenNames(nint lua, string path)
    {
        int nothing = Lua.Top(lua) + 1;
        Lua.CreateTable(lua, 0, 0);
        Lua.CreateTable(lua, 0, 2);
        Texts.Push(lua, "__index");
        Members.Push(lua, &Entries.Get, nothing, path, nothing, nothing);
        Lua.RawSet(lua, -3);
        Members.ProtectMetatable(lua);
        Lua.SetMetatable(lua, nothing - 1);
        Lua.Pop(lua, 1);
    }

    /// <summary>Whether a script looks up a name in an object or its method table, and not in a class or namespace.</summary>
    private static bool IsObject(nint lua) =>
        Lua.TypeOf(lua, 1) == LuaType.UserData || Lua.ToPointer(lua, 1) == Lua.ToPointer(lua, Lua.Upvalue(Members.Methods));

    private bool TryPushName(nint lua, string path)
    {
        if (shortNames.TryGetValue(path, out string? full)) path = full;
        if (boundByPath.TryGetValue(path, out var known))
        {
            PushKept(lua, known.Class);
        }
        else if (exposed.TryGetValue(path, out nint bind))
        {
            var binder = new TypeBinder(this, lua, path);
            ((delegate*<TypeBinder, void>)bind)(binder);
            PushKept(lua, Finish(lua, binder, path).Class);
        }
        else if (namespaces.Contains(path))
        {
            Lua.CreateTable(lua, 0, 0);
            OpenNames(lua, path);
        }
        else
        {
            return false;
        }

        return true;
    }

    private BoundType Get(nint lua, Type type)
    {
        if (bound.TryGetValue(type, out var known)) return known;
        string path = PathOf(type);
        var binder = new TypeBinder(this, lua, path);
        if (exposed.TryGetValue(path, out nint bind)) ((delegate*<TypeBinder, void>)bind)(binder);
        else binder.Is(type);
        if (shapes.TryGetValue(type, out nint shape)) ((delegate*<TypeBinder, void>)shape)(binder);
        if (callbacks.TryGetValue(type, out nint invoke)) binder.Operator("__call", (delegate*<LuaCall, int>)invoke);
        return Finish(lua, binder, path);
    }

    private BoundType Finish(nint lua, TypeBinder binder, string path)
    {
        var result = binder.Finish();
        bound[binder.Type] = result;
        // Types that are not exposed have no name in scripts, though their objects may be passed to them.
        if (exposed.ContainsKey(path)) boundByPath[path] = result;
        PushKept(lua, result.Class);
        typeOfClass[Lua.ToPointer(lua, -1)] = binder.Type;
        Lua.Pop(lua, 1);
        return result;
    }

    private static bool Has(nint lua, int table, string name)
    {
        PushKept(lua, table);
        Texts.Push(lua, name);
        return Lua.RawGet(lua, -2) != LuaType.Nil;
    }

    private static string PathOf(Type type) => type.FullName?.Replace('+', '.') ?? "";

    private static void PushKept(nint lua, int key) => Lua.RawGetAt(lua, Lua.RegistryIndex, key);
}
