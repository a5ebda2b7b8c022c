/*
 * Runs short Lua scripts against C# classes exposed through ScriptBindings, and checks how values,
 * delegates, overloads and errors pass between the two. The constructor registers the bindings and
 * sends script errors to the list failures. A failed DoString returns null and adds to that list,
 * so most tests check the list before the results. Each test case gets its own instance, and with
 * it a fresh Lua state and an empty list.
 */
namespace Scripting.Tests;

public sealed class BindingTests : IDisposable
{
    private readonly LuaState lua = new();
    /// <summary>
    /// Has to be checked for errors, since a failing script doesn't throw into the test.
    /// </summary>
    private readonly List<LuaException> failures = [];

    public BindingTests()
    {
        ScriptBindings.Register(lua);
        lua.Failed = failures.Add;
    }

    public void Dispose() => lua.Dispose();

    [Fact]
    public void Scripts_can_use_all_kinds_of_exposed_members()
    {
        // Sample(5) counts up to 6. The table { 1, 2, 3 } becomes a vector, whose Y of 2 plus the
        // doubled X of 2 gives 4.0. TryHalf returns two values to Lua: its result and then its out
        // parameter. The last comparison needs the same object to be equal to itself when it is
        // read twice.
        var results = lua.DoString("""
            local Sample = Scripting.Tests.Sample
            local s = Sample(5)
            s.count = s.count + 1
            s.Place = { 1, 2, 3 }
            s.Next = Sample()
            Sample.volume = Sample.volume * 2
            local half, rest = s:TryHalf(7)
            return s.count, s.title, s.Place.Y + (s.Place * 2).X, s.Next.count, Sample.volume, Sample.Most, s:Add(1, 2), half, rest, s.Next == s.Next
            """);

        Assert.Empty(failures);
        // The types count too: whole numbers arrive as long, fractions as double.
        Assert.Equal([6L, "sample", 4.0, 3L, 1.0, 7L, 3.0, false, 3L, true], results);
    }

    [Fact]
    public void Lua_functions_are_converted_to_delegates()
    {
        // Removing works only if the same Lua function is recognised again, so "two" is not heard.
        // The scale function gives 2 * 3 = 6 at first. Then a failing function is added behind it;
        // a delegate returns the result of its last function, so both later calls give 0.
        // CountSteps counts the two yields.
        var results = lua.DoString("""
            local s, heard = Scripting.Tests.Sample(), {}
            local function hear(text) heard[#heard + 1] = text end
            s:add_Spoken(hear)
            s:Speak("one")
            s:remove_Spoken(hear)
            s:Speak("two")
            s.scale = function(value) return value * 3 end
            local scaled = s:Scale(2)
            s:add_scale(function(value) error("oops") end)
            return table.concat(heard, ","), scaled, s:Scale(2), s.scale(5), s:CountSteps(function() coroutine.yield() coroutine.yield(1) end)
            """);

        Assert.Equal(["one", 6L, 0L, 0L, 2L], results);
        // The errors inside the added function are reported here, while the script itself runs on
        // to its return.
        Assert.All(failures, failure => Assert.EndsWith("oops", failure.Message));
    }

    /// <summary>
    /// Lists count from 1 in Lua: after Add(5), the third score is 5 and the fourth is nil. Move
    /// changes the table it was given and returns that same table, so p[1] becomes 1 + 3 = 4.
    /// Strings keep zero bytes and bytes above 127. The row with setmetatable reads members through
    /// two levels of Lua inheritance.
    /// </summary>
    [Theory]
    [InlineData("s.Scores:Add(5) return #s.Scores, s.Scores[3], s.Scores[4]", 3L, 5L, null)]
    [InlineData("local sum = 0 for _, score in ipairs(s.Scores) do sum = sum + score end return sum", 3L)]
    [InlineData("s.Friends.Mia = s local name, friend = next(select(2, pairs(s.Friends))) return name, friend == s, s.Friends.Max", "Mia", true, null)]
    [InlineData("local p = { 1, 2 } local q = s:Move(p, 3) return p[1], q == p, q[1]", 4.0, true, 4.0)]
    [InlineData("local found = {} s:FindAll(found) return #found, found[2]", 2L, "b")]
    [InlineData("return s:Sum(1, 2, 3), s:Sum()", 6L, 0L)]
    [InlineData("return s:Join({ 'a', 5, 0.5 }), s:JoinFields({ x = 5, [2] = 'b' })", "a 5 0.5", "2=b x=5")]
    [InlineData("return s:Reverse('\\0\\255a') == 'a\\255\\0'", true)]
    [InlineData("s.Level = LogLevel.Log s.Layers = 5 s.Limit = 2 return s.Level, s.Layers, s.Limit", 3L, 5L, 2L)]
    [InlineData("return s:NameOf(Transform), s:NameOf(Engine.Objects.GameObject)", "Transform", "GameObject")]
    [InlineData("s.count = 4 local child = setmetatable({}, { __index = setmetatable({}, { __index = s }) }) return child.count, child.title", 4L, "sample")]
    [InlineData("local c = Color(1, 0, 0) c.G = 0.5 return c == Color(1, 0.5, 0), (Vector3(1, 2, 3) + Vector3.One):Length() > 5", true, true)]
    public void Values_are_converted_between_Lua_and_exposed_members(string script, params object?[] expected)
    {
        var results = lua.DoString("local s = Scripting.Tests.Sample() " + script);
        Assert.Empty(failures);
        Assert.Equal(expected, results);
    }

    /// <summary>The look-up strategy adapts to how scripts use a type, and must keep finding all members.</summary>
    [Fact]
    public void Scripts_still_find_exposed_members_after_thousands_of_accesses()
    {
        // Each round adds 3000 * (1 + 2) = 9000 by reading fields and 30 * (1 + 1) = 60 by calling
        // Add; three rounds make 27180. The rounds switch between reads and calls, so each must
        // still work after many of the other. The misspelt name must still fail after all that.
        var results = lua.DoString("""
            local s, other, sum = Scripting.Tests.Sample(1), Scripting.Tests.Sample(2), 0
            for round = 1, 3 do
              for i = 1, 3000 do sum = sum + s.count + other.count end
              for i = 1, 30 do sum = sum + other:Add(s.count, 1) end
            end
            return sum, pcall(function() return s.cuont end)
            """);

        // The error was caught by pcall, so it must not be reported here as well.
        Assert.Empty(failures);
        Assert.Equal([27180.0, false], results![..2]);
        Assert.Contains("Scripting.Tests.Sample has no 'cuont'", (string)results[2]!);
    }

    /// <summary>
    /// Lua's whole numbers and fractions select different overloads, and a second argument selects
    /// another one for objects. For LoudSample, the overload for a boolean must not keep a string
    /// from reaching the one for text.
    /// </summary>
    [Theory]
    [InlineData("s:Describe(3)", "number 3")]
    [InlineData("s:Describe(1.5)", "fraction 1.5")]
    [InlineData("s:Describe('x')", "text x")]
    [InlineData("s:Describe(s)", "sample")]
    [InlineData("s:Describe(s, true)", "SAMPLE")]
    [InlineData("Scripting.Tests.LoudSample():Describe(true)", "LOUD")]
    [InlineData("Scripting.Tests.LoudSample():Describe('x')", "text x")]
    public void Overload_is_selected_by_the_argument_types(string call, string expected) =>
        Assert.Equal(expected, lua.DoString($"local s = Scripting.Tests.Sample() return {call}")?[0]);

    /// <summary>A destroyed object still selects the overload for objects, while nil would select the one for strings.</summary>
    /// <param name="isReleased">Whether Lua's handle has already lost the object.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Destroyed_object_as_an_argument_arrives_as_null(bool isReleased)
    {
        var thing = new GameObject();
        // Lua has to hold the object before it is destroyed, so that the script passes a handle to
        // a dead object and not nil.
        lua.Globals.Set("thing", thing);
        EngineObject.DestroyNow(thing);
        // Removes the object behind the handle, while the Lua global still holds the handle
        // itself.
        if (isReleased) lua.Objects.Release(lua.Objects.Held[thing]);

        var results = lua.DoString("local s = Scripting.Tests.Sample() return s:Describe(thing), s:Describe(thing, true), s:JoinAll(s, thing, nil)");

        Assert.Empty(failures);
        // JoinAll gets the destroyed object and nil in the same way, as "none".
        Assert.Equal(["object", "OBJECT", "sample none none"], results);
    }

    /// <summary>
    /// Arguments are numbered without the object before the colon, so the number missing in
    /// s:Add(1) is argument 2. Errors thrown by C# code show its method in the stack, while failed
    /// conversions name the method that Lua called.
    /// </summary>
    [Theory]
    [InlineData("Sample.Fail('no')", "InvalidOperationException: no", "at Scripting.Tests.Sample.Fail")]
    [InlineData("s:Add(1)", "argument 2 of 'Add' should be a number, not nil", "in method 'Add'")]
    [InlineData("s:Add(1, 0/0)", "argument 2 of 'Add' should be a number, not NaN", "in method 'Add'")]
    [InlineData("s.Place = Vector3(1, 2, 3) * math.huge", "the value should be a Vector3, not <Infinity", "")]
    [InlineData("s.Place = { 1, 0/0, 3 }", "the value should be a Vector3, not a table with NaN in it", "")]
    [InlineData("s:Join({ 'a', true })", "should be a table of strings, not one with True (Boolean) in it", "")]
    [InlineData("s:NameOf(nil)", "argument 1 of 'NameOf' should be a class, not nil", "")]
    [InlineData("s:TitleOf(nil, nil)", "argument 2 of 'TitleOf' is nil: NullReferenceException", "at Scripting.Tests.Sample.TitleOf")]
    [InlineData("s:TitleOf()", "argument 2 of 'TitleOf' is nil", "")]
    [InlineData("s.Add(1, 2)", "the object is missing", "")]
    [InlineData("s:Describe({})", "no overload takes (a table)", "")]
    [InlineData("return s.cuont", "Scripting.Tests.Sample has no 'cuont'", "")]
    [InlineData("s.title = 'x'", "Scripting.Tests.Sample has no 'title' that scripts can set", "")]
    [InlineData("return s.Hidden", "has no 'Hidden'", "")]
    [InlineData("s.Next = 5", "", "")]
    public void Errors_of_exposed_members_contain_the_reason_and_script_line(string statement, string message, string stack)
    {
        Assert.Null(lua.DoString($"local Sample = Scripting.Tests.Sample\nlocal s = Sample()\n{statement}", "=test"));

        // One mistake must be reported once, not again on each level that it passes.
        var failure = Assert.Single(failures);
        Assert.StartsWith("test:3: ", failure.Message);
        Assert.Contains(message, failure.Message);
        Assert.Contains(stack, failure.StackTrace);
        Assert.Contains("test:3: in main chunk", failure.StackTrace);
    }
}
