/*
 * Checks what Lua scripts may do through the functions the client offers them. The constructor
 * writes a main.lua and a settings file before it marks the scripts as ready, and the tests then
 * run short scripts with DoString. They cover refused access to files and metatables, closing the
 * Lua state from within a script, decoding of foreign memory, and the exchange of tables and
 * values.
 */
using KX;
using KX.Core;
using KX.Manager;

namespace Client.Tests.Core;

/// <summary>Attacks on the client by its scripts, which come from a server.</summary>
public sealed class ScriptSecurityTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public ScriptSecurityTests()
    {
        game.Add<LuaResManager>();
        game.Add<LuaManager>();
        game.Write("STAB/lua/main.lua", "function main() end");
        // This text is no valid settings file; it only serves to show whether a script has changed
        // the file.
        game.Write("client_settings.json", "secret");
        LuaResManager.SignLuaScriptAsInited();
    }

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData("assert(getmetatable(KX))")]
    [InlineData("KX.Utility.PUtil.SaveStringToFile('STAB/lua/main.lua', '')")]
    [InlineData("KX.Utility.PUtil.SaveBytesToFile('client/Client.dll', 'x', true)")]
    [InlineData("KX.Utility.PUtil.AppendStringToFile('client_settings.json', 'x')")]
    [InlineData("assert(KX.Utility.PUtil.LoadStringFromFile('client_settings.json'))")]
    [InlineData("assert(KX.Utility.PUtil.LoadStringFromFile('/etc/passwd'))")]
    [InlineData("KX.Utility.PUtil.GetFilesRecursion('/etc', {})")]
    [InlineData("KX.Utility.Utils.ReadXmlFile('/etc/fonts/fonts.conf', {})")]
    [InlineData("KX.Utility.Utils.GetFileMD5('/etc/passwd')")]
    [InlineData("KX.AppFacade.luaManager:AddSearchPath('../../..')")]
    [InlineData("KX.Manager.WebRequest('file:///etc/passwd', 1)")]
    [InlineData("KX.Utility.DeviceInfo.SaveScreenShootToLocal('/etc/passwd', 'a.png')")]
    public void A_script_cannot_access_protected_files_or_metatables(string script)
    {
        // pcall turns the refusal into the values false and an error message, so DoString itself
        // does not fail.
        var answer = AppFacade.luaManager.DoString($"return pcall(function() {script} end)")!;
        Assert.Equal(false, answer[0]);
        // The attacked function exists.
        Assert.DoesNotContain("a nil value", (string)answer[1]!);
        // Both files are compared after each case, so a write that happened before the error would
        // show as well.
        Assert.Equal("secret", File.ReadAllText(Path.Combine(Folders.Lasting, "client_settings.json")));
        Assert.StartsWith("function", File.ReadAllText(Path.Combine(Folders.Lasting, "STAB/lua/main.lua")));
    }

    /// <summary>The next game in this process would use a state that stayed open, perhaps on another thread.</summary>
    [Theory]
    [InlineData("KX.AppFacade.luaManager:Close()")]
    [InlineData("GameObject.DestroyNow(KX.AppFacade.luaManager.GameObject)")]
    [InlineData("GameObject.Destroy(KX.AppFacade.luaManager.GameObject)")]
    public void A_script_that_closes_the_lua_state_or_destroys_its_manager_runs_to_its_end_before_the_state_closes(string script)
    {
        // This table belongs to the Lua state, so IsAlive tells later whether the state is still
        // open.
        var table = AppFacade.luaManager.GetLuaTable("string")!;
        // The rest of the script still needs the state after the call, for the garbage collection
        // and for joining the two strings. The state must therefore stay open until the script
        // returns.
        Assert.Equal(["end"], AppFacade.luaManager.DoString($"pcall(function() {script} end) collectgarbage() return 'e' .. 'nd'"));
        GameLoop.RunFrame(0.02);
        Assert.False(table.IsAlive);
    }

    /// <summary>The address in a message is not trusted, since a script can create a message with any address.</summary>
    [Fact]
    public unsafe void A_script_cannot_decode_memory_that_is_not_a_packet_from_the_network()
    {
        // isRead and problem are globals, so that the script at the end of the test can read them.
        AppFacade.luaManager.DoString("""
            kx = {}
            require("pb").load("\10\11\10\1a\18\1a\34\3\10\1B") -- A protocol with an empty message "a.B".
            function kx.onMessageNew(name, address, size) isRead, problem = pcall(require("pb.unsafe").decode, "a.B", address, size) end
            KX.AppFacade.instance:RegisterLuaCommand({ "packet" })
            """);
        // These bytes are readable memory of this process, but they did not arrive as a packet.
        byte* memory = stackalloc byte[8];
        AppFacade.instance.SendMessageCommand("packet", (nint)memory, 8, 1);
        // The text of the error is checked too, so that a failure for another reason, such as an
        // unknown message type, does not pass.
        Assert.Equal([false, true], AppFacade.luaManager.DoString("return isRead, problem:find 'not mapped' ~= nil"));
    }

    /// <summary>
    /// A table that contains itself must give an error instead of endless recursion. The
    /// parentheses around pcall keep only its first value; otherwise the error message would be a
    /// second result and the comparison would fail.
    /// </summary>
    [Theory]
    [InlineData("return KX.Utility.ParseUtil.ToJson({ 1, 'a', { x = true } })", "[1,\"a\",{\"x\":true}]")]
    [InlineData("local t = {} t.t = t return (pcall(KX.Utility.ParseUtil.ToJson, t))", false)]
    [InlineData("local found = {} KX.Utility.PUtil.GetChildrenDict(KX.AppFacade.luaManager.GameObject.Transform, found) return next(found) ~= nil", true)]
    [InlineData("return #KX.Utility.PUtil.GetTestPicAllName()", 0L)]
    [InlineData("return Framework.ResourceManager.editorMode or Framework.ResourceManager.loadBundleInEditor", false)]
    public void Functions_for_scripts_read_and_fill_Lua_tables_and_return_Lua_values(string script, object expected) => Assert.Equal([expected], AppFacade.luaManager.DoString(script));
}
