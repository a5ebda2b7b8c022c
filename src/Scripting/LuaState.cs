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
    private const int RoomOnStack = 16;

    private readonly int thread = Environment.CurrentManagedThreadId;
    private readonly GCHandle self;
    private readonly ScriptFiles files = new();
    private readonly int reportKey;
    private readonly int readKey;
    private readonly int writeKey;

    /// <summary>What Lua calls is compiled once, at the first call: by then these are to be constants.</summary>
    static LuaState()
    {
        RuntimeHelpers.RunClassConstructor(typeof(Frame).TypeHandle);
        RuntimeHelpers.RunClassConstructor(typeof(AccessorCache).TypeHandle);
    }

    public LuaState()
    {
        self = GCHandle.Alloc(this);
        Handle = Lua.NewState();
        // Lua keeps room for one address in front of each of its threads, and copies it into new ones.
        ((nint*)Handle)[-1] = GCHandle.ToIntPtr(self);
        IsOpen = true;

        References = new LuaReferences(this);
        Types = new BoundTypes(this);
        Objects = new LuaObjects(this);
        StandardLibraries.Open(Handle);
        Protocol = new ProtocolModule(this);
        Whereabouts.Running = Handle;
        Prelude.Run(this);
        PairsKey = Lua.Reference(Handle, Lua.RegistryIndex);
        writeKey = Lua.Reference(Handle, Lua.RegistryIndex);
        readKey = Lua.Reference(Handle, Lua.RegistryIndex);
        reportKey = Lua.Reference(Handle, Lua.RegistryIndex);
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

    internal nint Handle { get; }

    internal LuaReferences References { get; }

    internal BoundTypes Types { get; }

    internal ProtocolModule Protocol { get; }

    /// <summary>The memory that scripts may read at the moment.</summary>
    internal LentMemory.Range Lent { get; set; }

    internal Whereabouts Whereabouts { get; } = new();

    /// <summary>Where the registry has what <c>pairs</c> does with collections of the program.</summary>
    internal int PairsKey { get; }

    /// <summary>Where the registry has the metatable of failures; see <see cref="Entries"/>.</summary>
    internal int FailureKey { get; }

    internal static LuaState Of(nint lua) => (LuaState)GCHandle.FromIntPtr(((nint*)lua)[-1]).Target!;

    // ---- Scripts ---------------------------------------------------------------------------------------------

    /// <summary>Adds a folder to look for scripts in, behind those there are.</summary>
    public void AddSearchPath(string folder) => files.AddFolder(folder);

    /// <summary>Runs a script found on the search paths and gives its results; null when there is none or it failed.</summary>
    public object?[]? DoFile(string name)
    {
        int top = BeginCall();
        var results = Load(Handle, name) is { } problem ? Fail(problem) : RunChunk(top);
        EndCall(top);
        return results;
    }

    /// <summary>Runs a text as a script and gives its results; null when it failed.</summary>
    public object?[]? DoString(string text, string name = "LuaState")
    {
        int top = BeginCall();
        var results = Load(Handle, Encoding.UTF8.GetBytes(text), name) is { } problem ? Fail(problem) : RunChunk(top);
        EndCall(top);
        return results;
    }

    /// <summary>Calls a function by its path, like "kx.ui.open". It is looked up every time, since scripts may replace it. A missing one is logged.</summary>
    public void Call(string path, params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsOpen) return;
        int top = BeginCall();
        if (PushFunction(path)) Run(top, arguments, 0);
        EndCall(top);
    }

    /// <inheritdoc cref="Call"/>
    /// <returns>The first result, or the default.</returns>
    public T? Call<T>(string path, params ReadOnlySpan<LuaValue> arguments)
    {
        if (!IsOpen) return default;
        int top = BeginCall();
        var result = PushFunction(path) && Run(top, arguments, 1) ? Result<T>() : default;
        EndCall(top);
        return result;
    }

    /// <summary>A function by its path from the globals on, like "kx.ui.open". A missing one is logged.</summary>
    public LuaFunction? GetFunction(string path) => Find<LuaFunction>(path);

    /// <inheritdoc cref="GetFunction"/>
    public LuaTable? GetTable(string path) => Find<LuaTable>(path);

    /// <summary>Lets scripts read memory through its address, which the module "pb.unsafe" does, until the result is disposed of.</summary>
    public LentMemory Lend(nint address, int size) => new(this, address, size);

    public int Collect(CollectorAction action, int value = 0)
    {
        CheckThread();
        References.ReleaseAbandoned();
        // Lua keeps both settings in a byte, in steps of 4.
        if (action is CollectorAction.SetPause or CollectorAction.SetStepMultiplier) value = Math.Clamp(value, 0, 1020);
        return Lua.Collect(Handle, (int)action, value, 0, 0);
    }

    /// <summary>What the scripts are doing right now, as a list of calls; null when none of them runs. May be asked from any thread.</summary>
    public string? DescribeRunningScript(TimeSpan patience) => IsOpen ? Whereabouts.Ask(patience) : null;

    public void Dispose()
    {
        if (!IsOpen) return;
        CheckThread();
        IsOpen = false;
        Whereabouts.Leave(0);
        Lua.Close(Handle);
        References.Clear();
        Objects.Clear();
        self.Free();
        AccessorCache.Clear();
    }

    /// <summary>Makes types known to scripts. Generated code calls it.</summary>
    public void Expose(string path, string? shortName, delegate*<TypeBinder, void> bind) => Types.Add(path, shortName, bind);

    /// <summary>Whether there is a global of a name, without reading it where that would run code.</summary>
    internal bool Knows(string name)
    {
        int top = Begin();
        Globals.Push(Handle);
        Texts.Push(Handle, name);
        bool isSet = Lua.RawGet(Handle, -2) != LuaType.Nil;
        EndCall(top);
        return isSet || Types.IsName(name);
    }

    /// <summary>Reads a file that lies beside the scripts.</summary>
    internal byte[]? ReadFile(string path) => files.Read(path);

    /// <summary>Pushes a script as a function, or nothing and says what is wrong with it.</summary>
    internal string? Load(nint lua, string name) => files.ReadScript(name, out string path) is { } text
        ? Load(lua, text, "@" + path)
        : $"There is no script '{path}' in {files}.";

    // ---- Calls and tables, for the references ----------------------------------------------------------------

    /// <summary>Gives the height of the stack to go back to.</summary>
    internal int Begin()
    {
        CheckThread();
        Lua.CheckStack(Handle, RoomOnStack);
        return Lua.Top(Handle);
    }

    /// <summary>Begins a call: the function is pushed next, then perhaps arguments.</summary>
    internal int BeginCall()
    {
        int top = Begin();
        Lua.RawGetAt(Handle, Lua.RegistryIndex, reportKey);
        return top;
    }

    internal void EndCall(int top) => Lua.SetTop(Handle, top);

    /// <summary>Calls what was pushed since <see cref="BeginCall"/>, with more arguments. False when it failed.</summary>
    internal bool Run(int top, ReadOnlySpan<LuaValue> arguments, int results)
    {
        if (arguments.Length > 0) Lua.CheckStack(Handle, arguments.Length + RoomOnStack);
        foreach (ref readonly var argument in arguments) argument.Push(this, Handle);
        nint caller = Whereabouts.Running;
        Whereabouts.Running = Handle;
        int status = Lua.ProtectedCall(Handle, Lua.Top(Handle) - top - 2, results, top + 1);
        Whereabouts.Running = caller;
        if (status == 0) return true;
        Fail(Encoding.UTF8.GetString(Texts.View(Handle, -1)));
        return false;
    }

    /// <summary>Runs a coroutine to its next yield or its end.</summary>
    internal int Resume(nint coroutine, int* results)
    {
        CheckThread();
        nint caller = Whereabouts.Running;
        Whereabouts.Running = coroutine;
        int status = Lua.Resume(coroutine, Handle, 0, results);
        Whereabouts.Leave(caller);
        return status;
    }

    /// <summary>Reports the error on top of a coroutine that ended with it.</summary>
    internal void ReportFailure(nint coroutine)
    {
        int top = Begin();
        Lua.CheckStack(coroutine, RoomOnStack);
        string message = Reader.Get(this, coroutine, -1)?.ToString() ?? "nil";
        fixed (byte* text = Encoding.UTF8.GetBytes(message + "\0")) Lua.Traceback(Handle, coroutine, text, 0);
        string report = Encoding.UTF8.GetString(Texts.View(Handle, -1));
        EndCall(top);
        Fail(report);
    }

    internal T? Result<T>() => Reader.TryRead(this, Handle, -1, out T? value) ? value : default;

    internal object?[] Results(int top)
    {
        var results = new object?[Lua.Top(Handle) - top - 1];
        for (int i = 0; i < results.Length; i++) results[i] = Reader.Get(this, Handle, top + 2 + i);
        return results;
    }

    /// <summary>Replaces the key on top of the stack by its value in the table below, which stays.</summary>
    internal void ReadField()
    {
        int table = Lua.Top(Handle) - 1;
        if (Lua.TypeOf(Handle, table) == LuaType.Table)
        {
            Lua.PushValue(Handle, -1);
            bool isPlain = Lua.RawGet(Handle, table) != LuaType.Nil || !HasMetatable(table);
            if (isPlain)
            {
                Lua.Copy(Handle, -1, table + 1);
                Lua.Pop(Handle, 1);
                return;
            }

            Lua.Pop(Handle, 1);
        }

        int top = BeginCall();
        Lua.RawGetAt(Handle, Lua.RegistryIndex, readKey);
        Lua.PushValue(Handle, table);
        Lua.PushValue(Handle, table + 1);
        if (!Run(top, [], 1)) Lua.PushNil(Handle);
        Lua.Copy(Handle, -1, table + 1);
        EndCall(top);
    }

    /// <summary>Takes key and value from the stack and sets them in the table below, which stays.</summary>
    internal void WriteField()
    {
        int table = Lua.Top(Handle) - 2;
        if (IsKey(table + 1) && !HasMetatable(table))
        {
            Lua.RawSet(Handle, table);
            return;
        }

        int top = BeginCall();
        Lua.RawGetAt(Handle, Lua.RegistryIndex, writeKey);
        for (int i = 0; i < 3; i++) Lua.PushValue(Handle, table + i);
        Run(top, [], 0);
        EndCall(table);
    }

    /// <summary>Neither nil nor "not a number" can be a key; Lua says so itself inside a protected call.</summary>
    private bool IsKey(int index) => Lua.TypeOf(Handle, index) switch
    {
        LuaType.Nil => false,
        LuaType.Number => !double.IsNaN(Lua.ToNumber(Handle, index, null)),
        _ => true,
    };

    private bool HasMetatable(int index)
    {
        if (Lua.GetMetatable(Handle, index) == 0) return false;
        Lua.Pop(Handle, 1);
        return true;
    }

    private T? Find<T>(string path) where T : LuaReference
    {
        if (!IsOpen) return null;
        int top = Begin();
        Follow(path);
        var found = Result<T>();
        EndCall(top);
        if (found is null) Log.Error($"The scripts have no {(typeof(T) == typeof(LuaTable) ? "table" : "function")} '{path}'.");
        return found;
    }

    /// <summary>Pushes what stands at a path from the globals on, above all that it goes through.</summary>
    private void Follow(string path)
    {
        Globals.Push(Handle);
        foreach (var part in path.AsSpan().Split('.'))
        {
            Texts.Push(Handle, path.AsSpan(part));
            ReadField();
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

    private object?[]? RunChunk(int top) => Run(top, [], Lua.MultipleResults) ? Results(top) : null;

    private object?[]? Fail(string report)
    {
        Failed(new LuaException(report));
        return null;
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

    private void CheckThread()
    {
        if (Environment.CurrentManagedThreadId != thread) throw new InvalidOperationException("Scripts run on the thread that made their state, and only there.");
    }
}
