using BenchmarkDotNet.Attributes;
using KX;
using KX.Core;
using KX.Manager;

/// <summary>Calls from the client to scripts: a function by name, and the delivery of a server packet.</summary>
[MemoryDiagnoser]
public class ScriptCallBenchmarks
{
    [GlobalSetup]
    public void Start()
    {
        GameObject.KeepAcrossScenes(new GameObject(StartUp.gameMgrName));
        AppFacade.instance.AddManager(typeof(LuaManager));
        LuaResManager.SignLuaScriptAsInited();
        AppFacade.luaManager.DoString("kx = { UIAdapter = {} } function kx.UIAdapter.onShow(view) end function kx.onMessageNew(name, body, size, id) end");
        AppFacade.instance.RegisterLuaCommand(["packet"]);
    }

    [Benchmark]
    public void CallByName() => AppFacade.instance.CallLua("kx.UIAdapter.onShow", 5);

    [Benchmark]
    public bool DeliverPacket() => AppFacade.instance.SendMessageCommand("packet", 0, 100, 7);
}
