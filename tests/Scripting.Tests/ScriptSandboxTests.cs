/*
 * Runs hostile or greedy scripts against a LuaState with tight limits and checks that each ends in
 * one clear error. Most tests pass a script to DoString and look in the failures list, which
 * Failed fills. Dispose then runs one more script on the same state, so every test also shows that
 * the state still works. Counterparts make sure that harmless patterns, ordinary table functions
 * and writes by C# are not refused. The tests about closing use a second state, because the shared
 * one must stay open until Dispose.
 */
namespace Scripting.Tests;

/// <summary>The script sandbox: scripts come from a server, and whatever they do, the program must stay intact and run the next script.</summary>
public sealed class ScriptSandboxTests : IDisposable
{
    /// <summary>
    /// A timeout of zero makes the watchdog act without a long wait, yet short scripts still
    /// finish. The memory limit is 64 MiB, or 67,108,864 bytes.
    /// </summary>
    private readonly LuaState lua = new() { ScriptTimeout = TimeSpan.Zero, MaxMemory = 64 << 20 };
    private readonly List<LuaException> failures = [];

    public ScriptSandboxTests()
    {
        ScriptBindings.Register(lua);
        lua.Failed = failures.Add;
    }

    /// <summary>
    /// Runs after each test case, and a failing assertion here fails that case.
    /// </summary>
    public void Dispose()
    {
        Assert.Equal([3L], lua.DoString("return 1 + 2")!);
        lua.Dispose();
    }

    /// <summary>The functions in metatables don't validate their arguments, so scripts must not get access to them.</summary>
    [Theory]
    [InlineData("_G")]
    [InlineData("Scripting")]
    [InlineData("Scripting.Tests.Sample")]
    [InlineData("Scripting.Tests.Sample()")]
    [InlineData("Scripting.Tests.Sample().Scores")]
    [InlineData("Vector3(1, 2, 3)")]
    public void Metatables_are_protected_from_scripts(string owner)
    {
        // getmetatable has to give false instead of the table. The parentheses around pcall keep
        // only its first result, since the error message would otherwise be a third value.
        Assert.Equal([false, false], lua.DoString($"return getmetatable({owner}), (pcall(setmetatable, {owner}, {{}}))")!);
        Assert.Empty(failures);
    }

    /// <summary>Calls the functions of exposed types and of several Lua libraries with arguments of each type.</summary>
    [Fact]
    public void Invalid_arguments_crash_no_function_that_scripts_can_call()
    {
        // Walks tables recursively and calls each function it finds under pcall. Errors are
        // welcome; only a crash of the process or a failure outside pcall counts. seen stops
        // cycles, such as tables that refer to each other, and next lists raw entries without
        // metamethods. The last assertion guards against a walk that finds almost nothing and so
        // proves nothing.
        lua.DoString("""
            local values = { 5, 0x7f0000000000, 1.5, "text", true, {}, print, coroutine.create(print), Vector3(1, 2, 3), Color.Red, Scripting.Tests.Sample() }
            local called, seen = 0, {}
            local function try(owner)
              if seen[owner] then return end
              seen[owner] = true
              for name, member in next, owner do
                if type(member) == "table" then try(member) end
                if type(member) == "function" and name ~= "print" then
                  pcall(member)
                  for _, first in ipairs(values) do pcall(member, first) pcall(member, first, "count") pcall(member, first, first, first) end
                  called = called + 1
                end
              end
            end
            local _ = Scripting.Tests.Sample, Vector3, Color, Transform
            for _, name in ipairs { "Add", "Speak", "Scale", "Move", "Describe" } do pcall(try, { Scripting.Tests.Sample()[name] }) end
            local list = Scripting.Tests.Sample().Scores
            try { list.Add, list.Insert, list.Remove, list.Clear, Vector3.One.Length }
            for _, name in ipairs { "KX", "Scripting", "Engine", "Vector3", "Color", "coroutine", "table", "utf8", "math" } do if _G[name] then try(_G[name]) end end
            assert(called > 50, called)
            """);
        Assert.Empty(failures);
    }

    /// <summary>
    /// The loops sit where a simple interruption could be lost: under pcall, in an error handler,
    /// in coroutines, in finalizers and closing variables, or in callbacks of library functions. In
    /// the gsub case a C function calls another a million times, so no Lua instruction runs in
    /// between at which a hook could step in.
    /// </summary>
    [Theory]
    [InlineData("while true do end")]
    [InlineData("while true do pcall(function() while true do end end) end")]
    [InlineData("xpcall(function() while true do end end, function() while true do end end)")]
    [InlineData("while true do coroutine.wrap(function() while true do end end)() end")]
    [InlineData("while true do pcall(coroutine.wrap(function() for i = 1, 1000 do end end)) end")]
    [InlineData("setmetatable({}, { __gc = function() while true do end end }) collectgarbage() while true do end")]
    [InlineData("coroutine.close((function() local c = coroutine.create(function() local x <close> = setmetatable({}, { __close = function() while true do end end }) coroutine.yield() end) coroutine.resume(c) return c end)()) while true do end")]
    [InlineData("table.sort({ 3, 2, 1 }, function() while true do end end)")]
    [InlineData("OnFrame:Add(function() while true do end end) OnFrame:Run(1)")]
    [InlineData("while true do local text = ('x'):rep(1e7) end")]
    [InlineData("for i = 1, 3e5 do setmetatable({}, { __gc = function() while true do end end }) end collectgarbage() while true do end")]
    [InlineData("local function trap() setmetatable({}, { __gc = function() trap() while true do end end }) end trap() collectgarbage() while true do end")]
    [InlineData("(('collect'):rep(1e6)):gsub('collect', collectgarbage)")]
    [InlineData("load(collectgarbage) while true do end")]
    [InlineData("table.sort(setmetatable({}, { __len = function() return 2147483646 end }), getmetatable) while true do end")]
    public void Endless_script_is_stopped_by_the_watchdog(string script)
    {
        lua.DoString(script);
        // Exactly one failure is allowed, so neither a pcall nor a finalizer may swallow the stop
        // or cause a second report.
        Assert.Contains("ran too long", Assert.Single(failures).Message);
        Assert.Contains("LuaState", failures[0].StackTrace);
        // Drops the endless subscriber that the OnFrame case leaves behind, so that no later frame
        // calls it.
        lua.DoString("OnFrame.actions = {}");
    }

    /// <summary>
    /// The text lacks what the pattern needs at its end, so the search tries each way to split it.
    /// For '%b()', each of the 200,000 open brackets is scanned to the end, about 2 * 10^10 steps.
    /// In gmatch a leading '^' is no anchor but an ordinary character, which is why the last text
    /// contains one.
    /// </summary>
    [Theory]
    [InlineData("string.find(string.rep('a', 200), string.rep('a*', 12) .. 'b')")]
    [InlineData("string.gsub(string.rep('a', 50000), '.-.-b', '')")]
    [InlineData("string.match(string.rep('a', 3000), '(a*)(a*)(a*)%1b')")]
    [InlineData("for _ in string.gmatch(string.rep('(', 200000), '%b()') do end")]
    [InlineData("for _ in string.gmatch('a^' .. string.rep('b', 3000), '^(b*)(b*)(b*)%1c') do end")]
    public void Pattern_search_that_would_take_too_long_is_refused(string script)
    {
        lua.DoString(script);
        Assert.Contains("takes too long", Assert.Single(failures).Message);
    }

    /// <summary>Lua's library functions loop over as many elements as a list claims to have, and the watchdog can't interrupt them.</summary>
    [Theory]
    [InlineData("table.insert(liar, 1, 0)")]
    [InlineData("table.remove(liar, 1)")]
    [InlineData("table.move(liar, 1, #liar, 2)")]
    [InlineData("table.concat(setmetatable({}, { __index = getmetatable, __metatable = '' }), '', 1, 1 << 62)")]
    [InlineData("string.find(('a'):rep(3e7), ('a'):rep(1e7) .. 'b', 1, true)")]
    [InlineData("string.gsub(('a'):rep(1e7), ('a'):rep(1e6) .. 'b', '')")]
    public void Library_functions_refuse_lists_and_texts_that_would_take_too_long(string script)
    {
        // Claims 2^62 elements while it holds none. The concat case doesn't use it: there
        // getmetatable serves as __index and returns the empty text of __metatable, so each
        // missing element looks like a valid one.
        lua.DoString("liar = setmetatable({}, { __len = function() return 1 << 62 end })");
        lua.DoString(script);
        Assert.Matches("too many|takes too long|out of bounds", Assert.Single(failures).Message);
    }

    /// <summary>
    /// Covers the borders of table.remove: position 5 of a list of 4 gives nil, as does #list + 1
    /// later, and an empty list gives its element 0. held has a length of 0 despite that element,
    /// so both inserts work from position 1 and yield "1;2".
    /// </summary>
    [Fact]
    public void Table_functions_of_the_sandbox_behave_like_those_of_standard_Lua() => Assert.Equal(["1,x,2,3 nil x 3 nil 1,2 0 1;2 3,2,1"], lua.DoString("""
        local list, held = { 1, 2, 3 }, { [0] = 0 }
        table.insert(list, 2, "x")
        local all = table.concat(list, ",")
        local seen = { all, table.remove(list, 5), table.remove(list, 2), table.remove(list), table.remove(list, #list + 1) }
        table.insert(held, 2) table.insert(held, 1, 1)
        table.sort(list)
        return ("%s %s %s %s %s %s %s %s %s"):format(seen[1], seen[2], seen[3], seen[4], seen[5], table.concat(list, ","),
          table.remove({ [0] = 0 }), table.concat(held, ";"), table.concat((function(t) table.sort(t, function(a, b) return a > b end) return t end) { 2, 3, 1 }, ","))
        """)!);

    /// <summary>Finalizers are scripts too, and nothing could stop them while the state closes.</summary>
    [Fact]
    public void Closing_a_Lua_state_runs_no_finalizers()
    {
        var other = new LuaState();
        other.DoString("held = setmetatable({}, { __gc = function() while true do end end })");
        // Needs no assertion: if the finalizer ran, this call wouldn't return.
        other.Dispose();
    }

    /// <summary>The step limit for pattern searches must not refuse long texts with harmless patterns.</summary>
    [Theory]
    [InlineData("(' '):rep(5000) .. 'name' .. (' '):rep(5000), '^%s*(.-)%s*$', '%1'", "name")]
    [InlineData("('key=value;'):rep(2000), '(%w+)=(%w+);', ''", "")]
    [InlineData("('THE (quick) fox '):rep(1000), '%f[%a]%a+ %b() [^%s%]%-a-c]+%s?', ''", "")]
    [InlineData("('\"a\\'b\" '):rep(2000), '([\"\\'])(.-)%1%s*', ''", "")]
    public void Harmless_pattern_search_in_a_long_text_is_allowed(string call, string expected)
    {
        // The parentheses drop gsub's second result, the number of replacements.
        Assert.Equal([expected], lua.DoString($"return (string.gsub({call}))")!);
        Assert.Empty(failures);
    }

    [Theory]
    [InlineData("local t = {} for i = 1, 3000 do t[i] = ('x'):rep(1000000) .. i end")]
    [InlineData("local t = {} for i = 1, 1e9 do t[i] = { i } end")]
    [InlineData("return ('x'):rep(1e9)")]
    [InlineData("local s = ('x'):rep(1e6) while true do s = s .. s end")]
    [InlineData("local t = {} for i = 1, 1000 do t[i] = ('x'):rep(1e6) end return #table.concat(t)")]
    public void Allocation_beyond_the_memory_limit_is_an_error(string script)
    {
        // With the timeout of zero, the watchdog could stop these scripts before they reach the
        // memory limit.
        lua.ScriptTimeout = TimeSpan.FromMinutes(1);
        lua.DoString(script);
        Assert.Contains("not enough memory", Assert.Single(failures).Message);
    }

    /// <summary>The memory limit doesn't apply to allocations by C#.</summary>
    [Fact]
    public void Client_can_write_to_tables_when_scripts_have_used_up_their_memory()
    {
        lua.ScriptTimeout = TimeSpan.FromMinutes(1);
        // Fills the memory up to the limit and keeps it in use through the global held, so that
        // the writes below start with nothing left for scripts.
        lua.DoString("held = {} for i = 1, 1e9 do held[i] = { i } end");
        var table = lua.Globals.AddTable("fresh");
        for (int i = 0; i < 1000; i++) table.Set(i, new string('x', 10_000) + i);
        // The text is 10,000 characters and the three digits of 999.
        Assert.Equal(10_003, table.Get<string>(999)!.Length);
        // Frees the memory again, because Dispose runs another script on this state.
        lua.DoString("held = nil");
        lua.Collect(CollectorAction.Collect);
    }

    [Fact]
    public void Lua_state_closed_by_its_running_script_closes_after_the_script()
    {
        var other = new LuaState();
        var sample = new Sample();
        // Closes the state from a handler that the script itself calls, while Lua is still on the
        // call stack.
        sample.Spoken += _ => other.Dispose();
        ScriptBindings.Register(other);
        other.Globals.Set("sample", LuaValue.From(sample));
        // After Speak the script still collects garbage and builds a text, both of which need an
        // open state. Closing therefore has to wait until the script has returned.
        Assert.Equal(["still here"], other.DoString("sample:Speak('') collectgarbage() return 'still ' .. 'here'")!);
        Assert.False(other.IsOpen);
    }
}
