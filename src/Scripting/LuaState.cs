using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using Scripting.Binding;
using Scripting.Native;
using Scripting.Protocol;

namespace Scripting;

/// <summary>A world of scripts of its own: their globals, their memory, and what they can reach of the program.</summary>
/// <remarks>Belongs to the thread that made it. No script can make a call from C# fail: see <see cref="Failed"/>.</remarks>
public sealed unsafe class LuaState : IDisposable
{
    private readonly int thread = Environment.CurrentManagedThreadId;
    private readonly GCHandle<LuaState> self;
    private readonly ScriptFiles files = new();
    private readonly Memory memory = new(most: 512L << 20);
    private int depth;

    /// <summary>What Lua calls is compiled once, at the first call: by then the frame's constants must be known.</summary>
    static LuaState()
    {
        RuntimeHelpers.RunClassConstructor(typeof(Frame).TypeHandle);
        // Otherwise each of its functions is looked for in the frame that first needs it.
        Marshal.PrelinkAll(typeof(Lua));
    }

    public LuaState()
    {
        self = new GCHandle<LuaState>(this);
        Handle = memory.CreateState();
        // Lua keeps room for one address in front of each of its threads, and copies it into new ones.
        ((nint*)Handle)[-1] = GCHandle<LuaState>.ToIntPtr(self);
        IsOpen = true;
        Whereabouts = new Whereabouts(memory) { Main = Handle };
        Overtime = new Overtime(Whereabouts);

        References = new LuaReferences(this);
        Types = new BoundTypes(this);
        Objects = new LuaObjects(this);
        StandardLibraries.Open(Handle);
        Protocol = new ProtocolModule(this);
        RestingKey = WeakTable.Create(Handle, "k");
        Whereabouts.Running = Handle;
        RunningRoutine = Handle;
        Prelude.Run(this);
        Names.Push(Handle, "__index");
        Lua.Pop(Handle, 1);
        IndexName = Names.Find("__index");
        PairsKey = Lua.Reference(Handle, Lua.RegistryIndex);
        WriteKey = Lua.Reference(Handle, Lua.RegistryIndex);
        ReadKey = Lua.Reference(Handle, Lua.RegistryIndex);
        ReportKey = Lua.Reference(Handle, Lua.RegistryIndex);
        FailureKey = Lua.Reference(Handle, Lua.RegistryIndex);

        Lua.RawGetAt(Handle, Lua.RegistryIndex, Lua.GlobalsKey);
        Types.OpenNames(Handle, "");
        Globals = References.Get<LuaTable>(Handle, -1);
        Lua.Pop(Handle, 1);
    }

    /// <summary>Hears of every script that failed in a call from C#. Writes to the log unless it is set.</summary>
    public Action<LuaException> Failed { get; set; } = static failure => Log.Exception(failure);

    public LuaTable Globals { get; }

    /// <summary>What Lua holds of the program.</summary>
    public LuaObjects Objects { get; }

    public bool IsOpen { get; private set; }

    /// <summary>How many bytes scripts may hold. One that needs more gets an error.</summary>
    public long MostMemory
    {
        get => memory.Most;
        set => memory.Most = value;
    }

    /// <summary>How long a script may run before it is asked whether it ever comes back, and stopped if it doesn't.</summary>
    public TimeSpan Patience
    {
        get => Overtime.Patience;
        set => Overtime.Patience = value;
    }

    internal nint Handle { get; }

    internal LuaReferences References { get; }

    internal BoundTypes Types { get; }

    internal AccessorCache Accessors { get; } = new();

    internal NameCache Names { get; } = new();

    internal ProtocolModule Protocol { get; }

    /// <summary>Where Lua has "__index", which it never lets go of.</summary>
    internal nint IndexName { get; }

    /// <summary>The memory that scripts may read at the moment.</summary>
    internal LentMemory.Range Lent { get; set; }

    internal Whereabouts Whereabouts { get; }

    internal Overtime Overtime { get; }

    /// <summary>The thread of the innermost routine that runs; the main thread while none does.</summary>
    internal nint RunningRoutine { get; set; }

    // ---- Where the registry has what the prelude made for C# --------------------------------------------------

    /// <summary>Describes an error with the calls that led to it.</summary>
    internal int ReportKey { get; }

    /// <summary>Reads a field through its table's metatable.</summary>
    internal int ReadKey { get; }

    internal int WriteKey { get; }

    /// <summary>What <c>pairs</c> does with collections of the program.</summary>
    internal int PairsKey { get; }

    /// <summary>The metatable of failures; see <see cref="Entries"/>.</summary>
    internal int FailureKey { get; }

    /// <summary>The threads of stopped routines, by the handles of these.</summary>
    internal int RestingKey { get; }

    internal static LuaState Of(nint lua) => GCHandle<LuaState>.FromIntPtr(((nint*)lua)[-1]).Target;

    // ---- Scripts ---------------------------------------------------------------------------------------------

    /// <summary>Adds a folder to look for scripts in, behind those there are.</summary>
    public void AddSearchPath(string folder) => files.AddFolder(folder);

    /// <summary>Runs a script found on the search paths and gives its results; null when there is none or it failed.</summary>
    public object?[]? DoFile(string name)
    {
        using var call = new ScriptCall(this);
        return Load(Handle, name) is { } problem ? Fail(problem) : call.Run([], Lua.MultipleResults) ? call.Results() : null;
    }

    /// <summary>Runs a text as a script and gives its results; null when it failed.</summary>
    public object?[]? DoString(string text, string name = "LuaState")
    {
        using var call = new ScriptCall(this);
        return Load(Handle, Encoding.UTF8.GetBytes(text), name) is { } problem ? Fail(problem) : call.Run([], Lua.MultipleResults) ? call.Results() : null;
    }

    /// <summary>Calls a function by its path, like "kx.ui.open". It is looked up every time, since scripts may replace it. A missing one is logged.</summary>
    public void Call(string path, params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsOpen) return;
        using var call = new ScriptCall(this);
        if (PushFunction(path)) call.Run(arguments, 0);
    }

    /// <inheritdoc cref="Call"/>
    /// <returns>The first result, or the default.</returns>
    public T? Call<T>(string path, params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsOpen) return default;
        using var call = new ScriptCall(this);
        return PushFunction(path) && call.Run(arguments, 1) ? call.Result<T>() : default;
    }

    /// <summary>A function by its path from the globals on, like "kx.ui.open". A missing one is logged.</summary>
    public LuaFunction? GetFunction(string path) => Find<LuaFunction>(path);

    /// <inheritdoc cref="GetFunction"/>
    public LuaTable? GetTable(string path) => Find<LuaTable>(path);

    /// <summary>Lets scripts read memory through its address, which the module "pb.unsafe" does, until the result is disposed of.</summary>
    public LentMemory Lend(nint address, int size) => new(this, address, size);

    public int Collect(CollectorAction action, int value = 0)
    {
        // Finalizers run, and are scripts.
        using var call = new ScriptCall(this);
        References.ReleaseAbandoned();
        // Lua keeps both settings in a byte, in steps of 4.
        if (action is CollectorAction.SetPause or CollectorAction.SetStepMultiplier) value = Math.Clamp(value, 0, 1020);
        return Lua.Collect(Handle, (int)action, value, 0, 0);
    }

    /// <summary>What the scripts are doing right now, as a list of calls; null when none of them runs. May be asked from any thread.</summary>
    public string? DescribeRunningScript(TimeSpan patience) => IsOpen ? Whereabouts.Ask(patience) : null;

    /// <summary>Ends all scripts. One that runs, and may have asked for it, still comes to its end.</summary>
    public void Dispose()
    {
        if (!IsOpen) return;
        CheckUse();
        IsOpen = false;
        if (depth == 0) Close();
    }

    /// <summary>The program begins to use the state, perhaps while a script runs that has called the program.</summary>
    internal void Enter()
    {
        CheckUse();
        if (depth++ == 0) Overtime.Calls++;
    }

    internal void Leave()
    {
        if (--depth > 0) return;
        Overtime.Calls++;
        if (Overtime.Report is not null) Overtime.Forgive();
        if (!IsOpen) Close();
    }

    /// <summary>Lua itself isn't asked: it would first run the finalizers of all that there is, and these are scripts.</summary>
    private void Close()
    {
        Overtime.Dispose();
        Whereabouts.Close();
        References.Clear();
        Objects.Clear();
        self.Dispose();
        Accessors.Dispose();
        memory.Dispose();
    }

    /// <summary>Tells of a script that failed. One that was stopped fails in many places, and is told of once.</summary>
    internal void Tell(string problem)
    {
        if (Overtime.Report is null) Failed(new LuaException(problem));
        else if (Overtime.IsFirstFailure()) Failed(new LuaException(Overtime.Report));
    }

    /// <summary>Makes types known to scripts. Generated code calls it.</summary>
    public void Expose(string path, string? shortName, delegate*<TypeBinder, void> bind) => Types.Add(path, shortName, bind);

    /// <summary>Whether there is a global of a name, without reading it where that would run code.</summary>
    internal bool Knows(string name)
    {
        using var call = new ScriptCall(this);
        Globals.Push(Handle);
        Texts.Push(Handle, name);
        return Lua.RawGet(Handle, -2) != LuaType.Nil || Types.IsName(name);
    }

    /// <summary>Reads a file that lies beside the scripts.</summary>
    internal byte[]? ReadFile(string path) => files.Read(path);

    /// <summary>Pushes a script as a function, or nothing and says what is wrong with it.</summary>
    internal string? Load(nint lua, string name) => files.ReadScript(name, out string path) is { } text
        ? Load(lua, text, "@" + path)
        : $"There is no script '{path}' in {files}.";

    private T? Find<T>(string path) where T : LuaReference
    {
        if (!IsOpen) return null;
        using var call = new ScriptCall(this);
        Follow(path);
        var found = call.Result<T>();
        if (found is null) Log.Error($"The scripts have no {(typeof(T) == typeof(LuaTable) ? "table" : "function")} '{path}'.");
        return found;
    }

    /// <summary>Pushes what stands at a path from the globals on, above all that it goes through.</summary>
    private void Follow(string path)
    {
        Globals.Push(Handle);
        foreach (var part in path.AsSpan().Split('.'))
        {
            Names.Push(Handle, path.AsSpan(part));
            Fields.Read(this);
            if (Lua.TypeOf(Handle, -1) == LuaType.Nil) return;
        }
    }

    /// <summary>Pushes the function at a path and nothing else. False, and a line in the log, when there is none.</summary>
    private bool PushFunction(string path)
    {
        int place = Lua.Top(Handle) + 1;
        Follow(path);
        Lua.Copy(Handle, -1, place);
        Lua.SetTop(Handle, place);
        if (Lua.TypeOf(Handle, place) != LuaType.Nil) return true;
        Log.Error($"The scripts have no function '{path}'.");
        return false;
    }

    private object?[]? Fail(string report)
    {
        Failed(new LuaException(report));
        return null;
    }

    internal void CheckUse()
    {
        ObjectDisposedException.ThrowIf(!IsOpen, this);
        if (Environment.CurrentManagedThreadId != thread) throw new InvalidOperationException("Scripts run on the thread that made their state, and only there.");
    }

    internal static string? Load(nint lua, ReadOnlySpan<byte> text, string name)
    {
        if (text.StartsWith("\uFEFF"u8)) text = text[3..];
        fixed (byte* start = text, chunkName = Encoding.UTF8.GetBytes(name + "\0"), mode = "t\0"u8)
        {
            if (Lua.Load(lua, start, text.Length, chunkName, mode) == 0) return null;
        }

        string problem = Texts.Get(lua, -1);
        Lua.Pop(lua, 1);
        return problem;
    }
}
