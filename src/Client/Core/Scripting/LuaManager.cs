using KX.Const;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>Hosts the Lua scripts: creates their state, runs "main.lua", and calls their functions for the game.</summary>
/// <remarks>Calls of script functions don't throw. They return the default value after an error, or when the scripts aren't ready.</remarks>
[Exposed]
public class LuaManager : View
{
    private const float collectDestroyObjectInterval = 0.1f;

    private LuaState? lua;
    private LuaLooper? loop;
    private float curTime;
    private int currentObject = -1;

    /// <summary>The number of script references that each search for destroyed objects checks. There are up to ten searches per second.</summary>
    [Exposed] public int collectDetroyedObjectsPerFrame { get; set; } = 100;

    /// <summary>The objects that scripts reference, for the developer tools.</summary>
    internal LuaObjects Objects => lua!.Objects;

    /// <summary>The first error during the start of the scripts, or null.</summary>
    internal string? StartProblem { get; private set; }

    // ---- Life cycle ------------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        base.OnAdded();
        lua = new LuaState { Failed = GameLog.LogException };
        lua.Globals.Set("ANDROID", true);
        ScriptPath.Closed = LuaConst.closedFolders;
        ScriptPath.Fixed = LuaConst.fixedFolders;
        Client.ScriptBindings.Register(lua);
    }

    /// <summary>Starts the scripts: runs "main.lua", and then its function "main". Only the first call has an effect.</summary>
    [Exposed]
    public void InitStart()
    {
        if (lua is null || loop) return;
        loop = GameObject.AddComponent<LuaLooper>();
        foreach (string path in LuaConst.searchPaths) lua.AddSearchPath(LuaConst.luaScriptDir + path);

        lua.Failed = failure =>
        {
            StartProblem ??= failure.Message;
            GameLog.LogException(failure);
        };
        if (lua.DoFile("main.lua") is not null)
        {
            using var main = lua.GetFunction("main");
            if (main is null) StartProblem = "there is no function main.";
            else main.Call();
        }

        lua.Failed = GameLog.LogException;
        if (ClientBuild.IsForDevelopers) lua.DoString(ClientSettings.Current.DeveloperStart);
        loop.State = lua;
    }

    /// <summary>Closes the Lua state. Before that, notifies all subscribers, so that they release their references to scripts.</summary>
    [Exposed]
    public void Close()
    {
        if (lua is null) return;
        facade.SendMessageCommand("ON_LUASTATE_DESTROY");
        EngineObject.Destroy(loop);
        loop = null;
        lua.Dispose();
        lua = null;
        LuaResManager.LuaScriptDestroyed(this);
    }

    /// <summary>Closes the Lua state, so that static caches such as <see cref="GameSettings"/> don't use it in the process's next game.</summary>
    protected override void OnDestroy()
    {
        base.OnDestroy();
        Close();
    }

    // ---- Scripts, functions and tables -----------------------------------------------------------------------

    [Exposed] public void AddSearchPath(string path) => lua?.AddSearchPath(SafePath.Combine(LuaConst.luaScriptDir, path));

    /// <summary>Runs a script from the search paths and returns its results; null after an error.</summary>
    [Exposed] public object?[]? DoFile(string filename) => lua?.DoFile(filename);

    [Exposed] public object?[]? DoString(string chunk) => lua?.DoString(chunk);

    [Exposed] public LuaFunction? GetFunction(string funcName) => LuaResManager.initialized ? lua?.GetFunction(funcName) : null;

    [Exposed] public LuaTable? GetLuaTable(string fullPath) => lua?.GetTable(fullPath);

    /// <summary>Lets scripts read a server packet without a copy, until the result is disposed of.</summary>
    internal MappedMemory MapPacket(nint address, int size) => lua?.MapMemory(address, size) ?? default;

    /// <summary>Returns the call stack of the running script, also to another thread; null when no script code runs within the timeout.</summary>
    internal string? DescribeRunningScript(TimeSpan timeout) => lua?.DescribeRunningScript(timeout);

    /// <summary>Runs an action of Lua's garbage collector, and returns its result.</summary>
    /// <param name="what">A value of <see cref="CollectorAction"/>.</param>
    /// <param name="data">The argument of that action, if it has one.</param>
    [Exposed] public int LuaGC(int what, int data = 0) => lua?.Collect((CollectorAction)what, data) ?? 0;

    // ---- Calls -----------------------------------------------------------------------------------------------

    /// <summary>Calls a script function by its name, such as "kx.SceneAdapter.start", and returns all its results.</summary>
    [Exposed]
    public object?[]? CallFunction(string funcName, params object?[] args)
    {
        using var function = GetFunction(funcName);
        return function?.CallForAll(Array.ConvertAll(args, LuaValue.From));
    }

    public void CallFunction(string funcName) => Run(funcName);

    public void CallFunction<T1>(string funcName, T1 arg1) => Run(funcName, LuaValue.From(arg1));

    public void CallFunction<T1, T2>(string funcName, T1 arg1, T2 arg2) => Run(funcName, LuaValue.From(arg1), LuaValue.From(arg2));

    public void CallFunction<T1, T2, T3>(string funcName, T1 arg1, T2 arg2, T3 arg3) =>
        Run(funcName, LuaValue.From(arg1), LuaValue.From(arg2), LuaValue.From(arg3));

    public R? CallFunction<R>(string funcName) => Ask<R>(funcName);

    public R? CallFunction<T1, R>(string funcName, T1 arg1) => Ask<R>(funcName, LuaValue.From(arg1));

    public R? CallFunction<T1, T2, R>(string funcName, T1 arg1, T2 arg2) => Ask<R>(funcName, LuaValue.From(arg1), LuaValue.From(arg2));

    public R? CallFunction<T1, T2, T3, R>(string funcName, T1 arg1, T2 arg2, T3 arg3) =>
        Ask<R>(funcName, LuaValue.From(arg1), LuaValue.From(arg2), LuaValue.From(arg3));

    private void Run(string funcName, params ReadOnlySpan<LuaValue> arguments)
    {
        if (LuaResManager.initialized) lua?.Call(funcName, arguments);
    }

    private R? Ask<R>(string funcName, params ReadOnlySpan<LuaValue> arguments) =>
        LuaResManager.initialized && lua is not null ? lua.Call<R>(funcName, arguments) : default;

    // ---- Destroyed objects -----------------------------------------------------------------------------------

    protected override void OnFrame()
    {
        curTime += Time.DeltaTime;
        if (curTime <= collectDestroyObjectInterval) return;
        curTime = 0;
        ReleaseDestroyedObjects();
    }

    /// <summary>Releases the scripts' references to destroyed objects. Each call checks only some references, to spread the work over time.</summary>
    private void ReleaseDestroyedObjects()
    {
        if (lua is null) return;
        for (int i = 0; i < collectDetroyedObjectsPerFrame; i++)
        {
            currentObject = (currentObject + 1) % lua.Objects.Count;
            if (lua.Objects[currentObject] is EngineObject { IsDestroyed: true }) lua.Objects.Release(currentObject);
        }
    }
}
