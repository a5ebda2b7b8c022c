using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using Scripting.Binding;
using Scripting.Native;
using Scripting.Protocol;

namespace Scripting;

/// <summary>A Lua interpreter with its own globals and memory, and the bindings through which its scripts use the program.</summary>
/// <remarks>Belongs to the thread that created it. An error in a script never throws in the calling C# code: see <see cref="Failed"/>.</remarks>
public sealed unsafe class LuaState : IDisposable
{
    private readonly int thread = Environment.CurrentManagedThreadId;
    private readonly GCHandle<LuaState> self;
    private readonly ScriptFiles files = new();
    private readonly Memory memory = new(most: 512L << 20);
    private int depth;

    /// <summary>Initialises <see cref="Frame"/> before the entry points for Lua are compiled, so that its fields are constants in them.</summary>
    static LuaState()
    {
        RuntimeHelpers.RunClassConstructor(typeof(Frame).TypeHandle);
        // Otherwise each native function is resolved in the frame that first calls it.
        Marshal.PrelinkAll(typeof(Lua));
    }

    public LuaState()
    {
        self = new GCHandle<LuaState>(this);
        Handle = memory.CreateState();
        // Lua reserves space for one pointer in front of each Lua thread, and copies it into new ones.
        ((nint*)Handle)[-1] = GCHandle<LuaState>.ToIntPtr(self);
        IsOpen = true;
        StackSampler = new StackSampler(memory) { Main = Handle };
        Watchdog = new ScriptWatchdog(StackSampler);

        References = new LuaReferences(this);
        Types = new BoundTypes(this);
        Objects = new LuaObjects(this);
        StandardLibraries.Open(Handle);
        Protocol = new ProtocolModule(this);
        StoppedThreadsKey = WeakTable.Create(Handle, "k");
        StackSampler.Running = Handle;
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

    /// <summary>Called with each error of a script that C# loads or calls. Writes it to the log by default.</summary>
    public Action<LuaException> Failed { get; set; } = static failure => Log.Exception(failure);

    public LuaTable Globals { get; }

    /// <summary>The C# objects that Lua refers to.</summary>
    public LuaObjects Objects { get; }

    public bool IsOpen { get; private set; }

    /// <summary>Maximum memory of the scripts, in bytes. An allocation beyond it raises an error in the script.</summary>
    public long MaxMemory
    {
        get => memory.Most;
        set => memory.Most = value;
    }

    /// <summary>How long a script may run before the watchdog limits its further instructions and run time.</summary>
    public TimeSpan ScriptTimeout
    {
        get => Watchdog.Timeout;
        set => Watchdog.Timeout = value;
    }

    internal nint Handle { get; }

    internal LuaReferences References { get; }

    internal BoundTypes Types { get; }

    internal AccessorCache Accessors { get; } = new();

    internal NameCache Names { get; } = new();

    internal ProtocolModule Protocol { get; }

    /// <summary>The address of the interned string "__index", which Lua never frees.</summary>
    internal nint IndexName { get; }

    /// <summary>The native memory that scripts may read at the moment.</summary>
    internal MappedMemory.Range Mapped { get; set; }

    internal StackSampler StackSampler { get; }

    internal ScriptWatchdog Watchdog { get; }

    /// <summary>The Lua thread of the innermost running <see cref="ScriptRoutine"/>; the main thread while none runs.</summary>
    internal nint RunningRoutine { get; set; }

    // ---- Registry keys ---------------------------------------------------------------------------------------

    /// <summary>Registry key of the error handler, which adds the stack trace to the message.</summary>
    internal int ReportKey { get; }

    /// <summary>Registry key of the function that reads a field with metamethods.</summary>
    internal int ReadKey { get; }

    internal int WriteKey { get; }

    /// <summary>Registry key of the implementation of <c>pairs</c> for C# collections.</summary>
    internal int PairsKey { get; }

    /// <summary>Registry key of the metatable of values that raise an error when they are closed; see <see cref="Entries"/>.</summary>
    internal int FailureKey { get; }

    /// <summary>Registry key of the weak table that keeps the Lua thread of a stopped routine while scripts refer to the routine.</summary>
    internal int StoppedThreadsKey { get; }

    internal static LuaState Of(nint lua) => GCHandle<LuaState>.FromIntPtr(((nint*)lua)[-1]).Target;

    // ---- Scripts ---------------------------------------------------------------------------------------------

    /// <summary>Adds a folder to search for scripts, after the existing ones.</summary>
    public void AddSearchPath(string folder) => files.AddFolder(folder);

    /// <summary>Runs a script from the search paths and returns its results; null when it doesn't exist or fails, which is reported.</summary>
    public object?[]? DoFile(string name)
    {
        using var call = new ScriptCall(this);
        return Load(Handle, name) is { } problem ? Fail(problem) : call.Run([], Lua.MultipleResults) ? call.Results() : null;
    }

    /// <summary>Runs a string as a script and returns its results; null when it fails, which is reported.</summary>
    public object?[]? DoString(string text, string name = "LuaState")
    {
        using var call = new ScriptCall(this);
        return Load(Handle, Encoding.UTF8.GetBytes(text), name) is { } problem ? Fail(problem) : call.Run([], Lua.MultipleResults) ? call.Results() : null;
    }

    /// <summary>
    /// Calls a function by its path from the globals, like "kx.ui.open". The path is resolved at each call, since scripts may replace the
    /// function. A missing one is logged.
    /// </summary>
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

    /// <summary>Returns a function by its path from the globals, like "kx.ui.open". When there is none, logs an error and returns null.</summary>
    public LuaFunction? GetFunction(string path) => Find<LuaFunction>(path);

    /// <summary>Returns a table by its path from the globals, like "kx.ui". When there is none, logs an error and returns null.</summary>
    public LuaTable? GetTable(string path) => Find<LuaTable>(path);

    /// <summary>Lets scripts read native memory through its address, with the module "pb.unsafe", until the result is disposed.</summary>
    public MappedMemory MapMemory(nint address, int size) => new(this, address, size);

    public int Collect(CollectorAction action, int value = 0)
    {
        // A collection runs finalizers, which may be scripts.
        using var call = new ScriptCall(this);
        References.ReleaseAbandoned();
        // Lua stores both settings in a byte, in steps of 4.
        if (action is CollectorAction.SetPause or CollectorAction.SetStepMultiplier) value = Math.Clamp(value, 0, 1020);
        return Lua.Collect(Handle, (int)action, value, 0, 0);
    }

    /// <summary>Returns the running script's call stack; null when none runs within <paramref name="patience"/>. Callable from any thread.</summary>
    public string? DescribeRunningScript(TimeSpan patience) => IsOpen ? StackSampler.Sample(patience) : null;

    /// <summary>Closes the state: immediately, or when the running script returns.</summary>
    public void Dispose()
    {
        if (!IsOpen) return;
        CheckUse();
        IsOpen = false;
        if (depth == 0) Close();
    }

    /// <summary>Marks the start of a call from C#, which may be nested in a script's call to C#.</summary>
    internal void Enter()
    {
        CheckUse();
        if (depth++ == 0) Watchdog.Calls++;
    }

    internal void Leave()
    {
        if (--depth > 0) return;
        Watchdog.Calls++;
        if (Watchdog.Report is not null) Watchdog.Reset();
        if (!IsOpen) Close();
    }

    /// <summary>Frees the memory without closing the Lua state, since that would first run all finalizers, which may be scripts.</summary>
    private void Close()
    {
        Watchdog.Dispose();
        StackSampler.Close();
        References.Clear();
        Objects.Clear();
        self.Dispose();
        Accessors.Dispose();
        memory.Dispose();
    }

    /// <summary>Reports a script error through <see cref="Failed"/>. A script that the watchdog stopped fails in many places, and is reported once.</summary>
    internal void ReportError(string problem)
    {
        if (Watchdog.Report is null) Failed(new LuaException(problem));
        else if (Watchdog.IsFirstFailure()) Failed(new LuaException(Watchdog.Report));
    }

    /// <summary>Registers a type for scripts. Called by generated code.</summary>
    /// <param name="path">The full name of the type.</param>
    /// <param name="shortName">A second name for scripts; null for none.</param>
    /// <param name="bind">Registers the members, when the type is first used.</param>
    public void Expose(string path, string? shortName, delegate*<TypeBinder, void> bind) => Types.Add(path, shortName, bind);

    /// <summary>Whether a global variable, type or namespace exists. Runs no metamethods.</summary>
    internal bool HasGlobal(string name)
    {
        using var call = new ScriptCall(this);
        Globals.Push(Handle);
        Texts.Push(Handle, name);
        return Lua.RawGet(Handle, -2) != LuaType.Nil || Types.IsName(name);
    }

    /// <summary>Reads a file from the search paths of the scripts; null if there is none.</summary>
    internal byte[]? ReadFile(string path) => files.Read(path);

    /// <summary>Compiles a script from the search paths and pushes the function; on failure pushes nothing and returns the error message.</summary>
    internal string? Load(nint lua, string name) => files.ReadScript(name, out string path) is { } text
        ? Load(lua, text, "@" + path)
        : $"There is no script '{path}' in {files}.";

    private T? Find<T>(string path) where T : LuaReference
    {
        if (!IsOpen) return null;
        using var call = new ScriptCall(this);
        PushPath(path);
        var found = call.Result<T>();
        if (found is null) Log.Error($"The scripts have no {(typeof(T) == typeof(LuaTable) ? "table" : "function")} '{path}'.");
        return found;
    }

    /// <summary>
    /// Pushes the table of globals, then each value along a path such as "a.b.c", up to the last or the first nil. The caller restores the stack.
    /// </summary>
    private void PushPath(string path)
    {
        Globals.Push(Handle);
        foreach (var part in path.AsSpan().Split('.'))
        {
            Names.Push(Handle, path.AsSpan(part));
            Fields.Read(this);
            if (Lua.TypeOf(Handle, -1) == LuaType.Nil) return;
        }
    }

    /// <summary>Pushes the function at a path, but not the tables on the way. When there is none, logs an error and returns false.</summary>
    private bool PushFunction(string path)
    {
        int place = Lua.Top(Handle) + 1;
        PushPath(path);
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
        if (Environment.CurrentManagedThreadId != thread) throw new InvalidOperationException("A Lua state can only be used on the thread that created it.");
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
