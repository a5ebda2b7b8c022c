/*
 * Plays a whole session between the sample scripts and a real server process. The constructor
 * starts the server and reads its port from the output. The test copies the scripts into a
 * temporary game, compiles the protocol, and adds a main script that logs in, enters the world and
 * chats, each step triggered by the answer to the one before. The script collects what happens in
 * a story, which the test polls by frames and compares at the end.
 */
using System.Diagnostics;
using KX;
using KX.Const;
using KX.Manager;
using KX.Network;

namespace Client.Tests.Networking;

/// <summary>Tests the network scripts of the sample game with the sample server.</summary>
public sealed class ServerTests : IDisposable
{
    private static readonly string bin = Path.GetFullPath(Path.Combine(AppContext.BaseDirectory, "../.."));

    private readonly TemporaryGame game = new();
    private readonly Process server;
    private readonly string port;

    public ServerTests()
    {
        server = Process.Start(new ProcessStartInfo("dotnet", [$"{bin}/GameServer/release/GameServer.dll", "--port", "0", "--data", Folders.Lasting]) { RedirectStandardOutput = true })!;
        string? line;
        // Port 0 lets the system choose, so the number is known only from this output. Comparing
        // with false also ends the loop when the output ends and line is null.
        do line = server.StandardOutput.ReadLine();
        while (line?.Contains("Listening on") == false);
        // Splitting at colons and commas leaves the port as the last part but one: "a:5000,b"
        // gives "5000".
        port = line!.Split(':', ',')[^2];
        ClientSettings.Current = null!;
    }

    public void Dispose()
    {
        server.Kill();
        game.Dispose();
        ClientSettings.Current = new ClientSettings();
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_player_can_log_in_and_chat_and_is_told_of_a_server_shutdown_over_tcp_and_reliable_udp(bool usesTcp)
    {
        string scripts = Path.Combine(bin, "../../game/scripts"), protocol = game.Write("STAB/lua/protocol/game.pb", "");
        foreach (string file in Directory.EnumerateFiles(scripts, "*.lua", SearchOption.AllDirectories))
            game.Write(Path.Combine("STAB/lua", Path.GetRelativePath(scripts, file)), File.ReadAllText(file));
        // The descriptor must be complete before the Lua managers are added, hence the wait.
        Process.Start($"{bin}/Packer/release/protoc", ["-I", scripts, "--descriptor_set_out", protocol, "protocol/game.proto"]).WaitForExit();
        // Written after the copied scripts, so this text is the main script that counts. Double
        // braces insert C# values and single ones are Lua tables. The flag is spelled out because
        // C# would print True, which Lua doesn't read as a boolean.
        game.Write("STAB/lua/main.lua", $$"""
            local connection, server = require "net.connection", require "net.server"
            local story = {}
            kx = { onMessageOld = require "core.messages".deliver, onMessageNew = server.deliver }
            function kx.story() return table.concat(story, ", ") end
            local function tell(...) story[#story + 1] = table.concat({ ... }, " ") end

            server.on("LoginResult", function(answer) tell("result", answer.result) server.send("EnterWorld") end)
            server.on("WorldEntered", function(world) tell("hello", world.self.name) server.send("Chat", { text = "山谷" }) end)
            server.on("Chat", function(chat) tell(chat.name, "says", chat.text) end)

            -- Tries to send a position in each frame until the connection is open, like a moving hero during a reconnect. The server would
            -- close a connection whose first message isn't the session key.
            local isOpen = false
            OnFrame:Add(function() if not isOpen then server.send "Stop" end end)

            function main()
              connection.usesTcp = {{(usesTcp ? "true" : "false")}}
              connection.open("127.0.0.1", {{port}}, {
                opened = function() isOpen = true server.send("Login", { name = "Ada" }) end,
                lost = function(reason) tell("lost", reason) end,
              })
            end
            """);
        game.Add<LuaResManager>();
        game.Add<LuaManager>();
        game.Add<NetworkManager>();
        LuaResManager.SignLuaScriptAsInited();

        Assert.True(TemporaryGame.RunUntil(static () => Story().Contains("says")), Story());
        // Without options, kill sends SIGTERM, which the server can handle to tell its players
        // SERVER_CLOSES. Process.Kill in Dispose ends it at once and would give no such notice.
        Process.Start("kill", $"{server.Id}");
        Assert.True(TemporaryGame.RunUntil(static () => Story().Contains("lost")), Story());
        // The exact text also proves the order of the steps, and that nothing was reported twice.
        Assert.Equal("result 0, hello Ada, Ada says 山谷, lost SERVER_CLOSES", Story());

        // An empty text stands in when the call returns null, so that Contains works in each
        // frame.
        static string Story() => AppFacade.instance.CallLua<string>("kx.story") ?? "";
    }
}
