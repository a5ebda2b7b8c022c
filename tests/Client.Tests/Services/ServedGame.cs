/*
 * Prepares a game in which Lua scripts receive the messages of the local services. The constructor
 * points the packaged folder at the temporary one, writes the services' data and a small main.lua
 * there, adds the managers and registers the message names for Lua. Tests then replace data with
 * Write, start something with Run and wait with Hear for the messages that the script has
 * collected. Dispose undoes the static changes, so that the next test starts clean.
 */
using KX;
using KX.Const;
using KX.Manager;
using KX.Utility;

namespace Client.Tests.Services;

/// <summary>A game whose scripts use the local stand-ins of the publisher's services, which read their data from files.</summary>
internal sealed class ServedGame : IDisposable
{
    private static readonly string[] messages =
    [
        "SDK_LOGIN_SUCCESS", "SDK_EMPOWER_FAIL", "SDK_AUTOLOGIN_FAIL", "SDK_LOGOUT_SUCCESS", "SDK_VANTKIT_Dir_SUCCESS",
        "SDK_VANTKIT_NOTICE_DATA", "SDK_QUEUE_SERVER_DATA", "SDK_QUEUE_SERVER_FINISH", "SDK_VANTKIT_WEB_CLOSE",
    ];

    /// <summary>
    /// Initializers run before the constructor's body, so this still gets the folder from before
    /// the change.
    /// </summary>
    private readonly string packagedBefore = Folders.Packaged;
    private readonly TemporaryGame game = new();
    private readonly List<string> log = [];

    public ServedGame()
    {
        // The event is static, so this object would stay reachable and go on collecting lines if
        // Dispose didn't unsubscribe it.
        Log.Written += Remember;
        // TemporaryGame has already set the lasting folder to its own root, so files written
        // through it are found as packaged ones too.
        Folders.Packaged = Folders.Lasting;
        ClientSettings.Current = new ClientSettings { ChannelId = 9999 };
        Write("users.json", """
            { "token_lifetime": 1000, "channels": { "Guest": 3 }, "users": [ { "user_name": "Ada", "openid": "100001" }, { "user_name": "Mallory", "retCode": 14 } ] }
            """);
        Write("settings.json", """{ "CHANNEL": "9999" }""");
        // The script keeps the names in order of arrival, but only the last body for each name.
        // Taking the names empties their list and leaves the bodies, so a test can still read a
        // body after Hear.
        game.Write("STAB/lua/main.lua", """
            kx = { heard = {}, bodies = {} }
            function kx.onMessageOld(name, body)
              kx.heard[#kx.heard + 1] = name
              kx.bodies[name] = body
            end
            function kx.all() return table.concat(kx.heard, " ") end
            function kx.take()
              local heard = kx.all()
              kx.heard = {}
              return heard
            end
            function main()
            end
            """);
        game.Add<AsyncRequestManager>();
        game.Add<LuaManager>();
        game.Add<GameManager>();
        LuaResManager.SignLuaScriptAsInited();
        AppFacade.instance.RegisterLuaCommand(messages);
    }

    /// <summary>All lines of the log, with their stack traces.</summary>
    public string LogText
    {
        get
        {
            lock (log) return string.Join('\n', log);
        }
    }

    public void Write(string file, string json) => game.Write($"kits/{file}", json);

    /// <summary>
    /// Gives the first value that the Lua code returns, or null if it returns none.
    /// </summary>
    public object? Run(string lua) => AppFacade.luaManager.DoString(lua)?.FirstOrDefault();

    /// <summary>Runs frames until the scripts have received this many messages since the last call, and returns their names in one text.</summary>
    public string Hear(int count)
    {
        // Lua returns the length as a 64-bit integer, which has to be unboxed as a long. If the
        // time runs out, the names received so far are returned.
        TemporaryGame.RunUntil(() => (long)Run("return #kx.heard")! >= count);
        return (string)Run("return kx.take()")!;
    }

    public void Dispose()
    {
        // The commands are removed while the facade still exists, since disposing the game ends
        // it.
        foreach (string name in messages) AppFacade.instance.RemoveCommand(name);
        Log.Written -= Remember;
        game.Dispose();
        Folders.Packaged = packagedBefore;
    }

    private void Remember(LogEntry entry)
    {
        // The lock lets LogText be read while another thread adds an entry.
        lock (log) log.Add($"{entry.Message}\n{entry.StackTrace}");
    }
}
