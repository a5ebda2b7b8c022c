/*
 * Checks the exchange between C# and Lua: function calls, table fields, metatables, reported
 * errors and the lifetime of objects that scripts hold. xUnit creates an instance of the class for
 * each test, so the constructor gives each test its own Lua state and Dispose closes it. Errors in
 * scripts don't reach a test as exceptions: the state hands them to the list of failures, and the
 * call returns a default value.
 */
namespace Scripting.Tests;

public sealed class StateTests : IDisposable
{
    private readonly LuaState lua = new();
    private readonly List<LuaException> failures = [];

    public StateTests()
    {
        ScriptBindings.Register(lua);
        lua.Failed = failures.Add;
    }

    public void Dispose() => lua.Dispose();

    /// <summary>
    /// If this fails after an update of the Lua library, check that its memory layout still matches <c>Frame</c>, and update the release named
    /// there. With any other release, calls between Lua and C# are slower.
    /// </summary>
    [Fact]
    public void Shipped_Lua_library_has_the_memory_layout_that_fast_calls_need() => Assert.True(Native.Frame.IsKnown);

    [Fact]
    public void Lua_functions_are_found_by_their_dotted_path()
    {
        lua.DoString("""
            kx = { ui = { add = function(a, b, c) return a + b + c, "more" end } }
            counter = { value = 1, grow = function(self, by) self.value = self.value + by return self.value end }
            """);

        var add = lua.GetFunction("kx.ui.add")!;
        // Mixed number types add up to 1 + 2.5 + 3 = 6.5. Call returns the first result and drops
        // "more"; CallForAll returns both, with the whole number as a long.
        Assert.Equal(6.5, add.Call<double>(1, 2.5f, 3L));
        Assert.Equal([6L, "more"], add.CallForAll(1, 2, 3)!);
        Assert.Same(add, lua.GetFunction("kx.ui.add"));
        // Call passes the table itself as self, so grow gets by = 4 and returns 1 + 4 = 5.
        Assert.Equal(5, lua.GetTable("counter")!.Call<int>("grow", 4));

        var log = new List<string>();
        void Hear(LogEntry line) => log.Add(line.Message);
        Log.Written += Hear;
        Assert.Null(lua.GetFunction("kx.ui.missing"));
        Log.Written -= Hear;
        Assert.Equal(["The scripts have no function 'kx.ui.missing'."], log);
        Assert.Empty(failures);
    }

    [Fact]
    public void Failed_call_of_a_Lua_function_reports_the_error_and_returns_the_default()
    {
        lua.DoString("function fail() error('broken') end");
        Assert.Equal(0, lua.GetFunction("fail")!.Call<int>());
        // Lua puts the position of the error before the message, so only the end is compared.
        Assert.EndsWith("broken", Assert.Single(failures).Message);
    }

    [Fact]
    public void Failed_module_is_loaded_again_at_each_require()
    {
        using var folder = new TemporaryFolder();
        folder.Write("shop.lua", "error('closed')");
        lua.AddSearchPath(folder.Path);
        // Lua's require remembers a module only once it has loaded, so both rounds run the file
        // and each reports an error.
        for (int i = 0; i < 2; i++) lua.DoString("return require('shop').open");
        Assert.Equal(["closed", "closed"], failures.Select(static failure => failure.Message[^6..]));

        folder.Write("shop.lua", "return { open = 8 }");
        Assert.Equal([8L], lua.DoString("return require('shop').open"));
    }

    [Fact]
    public void Table_fields_are_read_as_the_requested_type_or_its_default()
    {
        var sample = new Sample();
        var table = (LuaTable)lua.DoString("""
            return {
              id = 1234567890123456789, speed = 2.75, name = "Mia", ready = true, riding = 1,
              place = { 1, 2, 3 }, tint = { 1, 0, 0 }, list = { 10, 20, 30 }, bytes = "\0\255", inner = { deep = "yes" }, 7, 8,
            }
            """)![0]!;
        table.Set("sample", LuaValue.From(sample));

        // A double can't hold every whole number above 2^53, so this value would change if it were
        // converted through one.
        Assert.Equal(1234567890123456789, table.Get<long>("id"));
        // The id doesn't fit into an int, so the given default -1 comes back instead of a
        // truncated number, while 2.75 is cut to 2.
        Assert.Equal((-1, 2, 2.75f), (table.Get("id", -1), table.Get<int>("speed"), table.Get<float>("speed")));
        Assert.Equal(("Mia", "none"), (table.Get("name", ""), table.Get("title", "none")));
        // The number 1 reads as true, but a string reads as false, although Lua itself treats
        // strings as true.
        Assert.Equal((true, true, false), (table.Get<bool>("ready"), table.Get<bool>("riding"), table.Get<bool>("name")));
        Assert.Equal((new Vector3(1, 2, 3), Color.Red, Color.Blue), (table.Get<Vector3>("place"), table.Get<Color>("tint"), table.Get("place", Color.Blue) with { B = 1, R = 0, G = 0 }));
        Assert.Equal([10, 20, 30], table.Get<float[]>("list")!);
        // The raw C# string leaves the escapes for Lua to decode. The byte 255 can't occur in
        // UTF-8, so the field must not be decoded as text.
        Assert.Equal([0, 255], table.Get<byte[]>("bytes")!);
        Assert.Equal("yes", table.Get<LuaTable>("inner")?.Get<string>("deep"));
        Assert.Equal((2, 8), (table.Length, table.Get<int>(2)));
        Assert.Same(sample, table.Get<Sample>("sample"));
    }

    [Fact]
    public void Short_strings_from_Lua_are_cached_even_with_non_ASCII_characters()
    {
        lua.Globals.Set("name", "Größe 剑");
        // Compares references: without the cache, each read would create a new string.
        Assert.Same(lua.Globals.Get<string>("name"), lua.Globals.Get<string>("name"));
    }

    /// <summary>More names than the cache has entries, before and after a garbage collection in Lua.</summary>
    [Fact]
    public void Lua_fields_are_found_even_if_the_cache_of_their_names_is_full()
    {
        var table = (LuaTable)lua.DoString("return { twice = function(self, name) return self[name] * 2 end }")![0]!;
        for (int round = 0; round < 2; round++)
        {
            for (int i = 0; i < 3000; i++) table.Set($"name{i}", i);
            lua.Collect(CollectorAction.Collect);
            // Each name is looked up from C# and from within Lua, so name7 must give (7, 14).
            for (int i = 0; i < 3000; i++) Assert.Equal((i, i * 2), (table.Get<int>($"name{i}"), table.Call<int>("twice", $"name{i}")));
        }
    }

    [Fact]
    public void Fields_are_inherited_through_metatables()
    {
        var table = (LuaTable)lua.DoString("""
            local rules = setmetatable({ far = 3, near = 0 }, { __index = function(_, key) return key == "made" and 4 or nil end })
            return setmetatable({ own = 1 }, { __index = setmetatable({ near = 2 }, { __index = rules }) })
            """)![0]!;
        // The field near is 2, since the closer table hides the 0 in rules. The function at the
        // end of the chain supplies made; for none it returns nil, which gives the default 5.
        Assert.Equal((1, 2, 3, 4, 5), (table.Get("own", 5), table.Get("near", 5), table.Get("far", 5), table.Get("made", 5), table.Get("none", 5)));
        Assert.Empty(failures);
    }

    [Fact]
    public void Circular_metatables_are_reported_and_the_field_reads_as_its_default()
    {
        var circle = (LuaTable)lua.DoString("local one = {} one.__index = one return setmetatable(one, one)")![0]!;
        // The lookup of a missing field goes round the circle until Lua gives up with an error.
        Assert.Equal(5, circle.Get("none", 5));
        Assert.Single(failures);
    }

    [Fact]
    public void Errors_in_metamethods_are_reported_and_the_field_reads_as_its_default()
    {
        var table = (LuaTable)lua.DoString("""
            return setmetatable({ plain = 1 }, { __index = function(_, key) error("no " .. key) end, __newindex = function() error("closed") end })
            """)![0]!;

        // The field plain exists, so no metamethod runs for it. Reading other calls __index, and
        // setting it calls __newindex since the key is still absent: two failures.
        Assert.Equal((1, 5), (table.Get("plain", 5), table.Get("other", 5)));
        table.Set("other", 1);
        Assert.Equal(2, failures.Count);
    }

    [Fact]
    public void Objects_are_released_when_Lua_collects_their_handles()
    {
        lua.DoString("held = {} for i = 1, 5000 do held[i] = Scripting.Tests.Sample(i) end");
        Assert.Equal(5001, lua.Objects.Count);

        lua.DoString("held = nil");
        lua.Collect(CollectorAction.Collect);
        Assert.Empty(lua.Objects.Held);
    }

    [Fact]
    public void Tables_read_as_empty_after_their_Lua_state_is_closed()
    {
        // ToList creates the tables now; a lazy query would run DoString only after the state is
        // closed.
        var tables = Enumerable.Range(0, 5000).Select(i => (LuaTable)lua.DoString("return {}")![0]!).ToList();
        lua.Dispose();
        Assert.False(tables[0].IsAlive);
        tables[0].AddTable("x").Set("y", 1);
        Assert.Equal(3, tables[0].Get("x", 3));
        // The tables are disposed of after their state, and the test class then disposes of the
        // state a second time; neither may throw.
        tables.ForEach(table => table.Dispose());
    }

    [Fact]
    public void Lua_finalizer_can_check_whether_objects_collected_in_the_same_cycle_are_alive()
    {
        lua.DoString("setmetatable({ sample = Scripting.Tests.Sample(), list = Scripting.Tests.Sample().Scores }, { __gc = function(t) seen = alive(t.sample) or alive(t.list) end })");
        lua.Collect(CollectorAction.Collect);
        // Lua keeps the table and its content for the finalizer that the first cycle runs, so only
        // a later cycle can free them.
        lua.Collect(CollectorAction.Collect);
        // Shows that the finalizer ran to its end without an error; a value of false passes too.
        Assert.NotNull(lua.Globals.Get<object>("seen"));
        Assert.Empty(lua.Objects.Held);
    }

    [Fact]
    public void Destroyed_object_is_not_alive_in_scripts_and_using_it_is_an_error()
    {
        var target = new GameObject("target");
        lua.Globals.Set("target", target);
        Assert.Equal([true], lua.DoString("return alive(target)")!);

        EngineObject.DestroyNow(target);
        Assert.Equal([false], lua.DoString("return alive(target)")!);
        Assert.Null(lua.DoString("return target.Name"));
        Assert.Contains("destroyed", Assert.Single(failures).Message);
        Assert.Null(lua.Globals.Get<GameObject>("target"));

        // Releases the object while the script still holds its handle, on which tostring must keep
        // working.
        lua.Objects.Release(lua.Objects.Held[target]);
        Assert.Equal("destroyed object", lua.DoString("return tostring(target)")![0]);
    }
}
