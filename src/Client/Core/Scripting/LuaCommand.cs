using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Command;

/// <summary>Forwards messages to the scripts: those whose names the scripts have registered, except what they sent themselves.</summary>
public class LuaCommand : ICommand
{
    private static LuaFunction? onMessageOld;
    private static LuaFunction? onMessageNew;

    public void Execute(IMessage message)
    {
        if (LuaResManager.initialized && !message.callFromLua) OnMessage(message);
    }

    public static void OnMessage(IMessage message)
    {
        if (message is not Message received) return;
        if (received.IsPacket) OnPacket(received.name, received.pbody, received.bodySize, received.cmdId);
        else Function(ref onMessageOld, "kx.onMessageOld")?.Call(received.name, LuaValue.From(received.body));
    }

    /// <summary>Forwards a server packet. The caller must map its body by <see cref="LuaManager.MapPacket"/>, or scripts can't read it.</summary>
    internal static void OnPacket(string name, nint body, int bodySize, int cmdId)
    {
        if (!LuaResManager.initialized) return;
        Function(ref onMessageNew, "kx.onMessageNew")?.Call(name, body, bodySize, cmdId);
    }

    /// <summary>Clears the cached script functions, so that the next message looks them up again.</summary>
    public static void ClearFunctions() => onMessageOld = onMessageNew = null;

    private static LuaFunction? Function(ref LuaFunction? known, string name)
    {
        if (known is not { IsAlive: true }) known = Facade.GetManager<LuaManager>().GetFunction(name);
        return known;
    }
}
