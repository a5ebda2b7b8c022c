/*
 * Drives Lua scripts through GameLoop.RunFrame and checks what they did by reading Lua globals.
 * The constructor binds a LuaState to a LuaLooper component on a host object and gives scripts
 * that component as the global looper. Script errors don't reach the test as exceptions but go
 * through Failed into a list, which the tests inspect. The last test differs: a second thread asks
 * for the call stack while the script occupies the test's own thread.
 */
using System.Threading;

namespace Scripting.Tests;

/// <summary>Scripts over several frames: frame events, routines, and the call stack of a script that hangs.</summary>
public sealed class FrameTests : IDisposable
{
    private readonly LuaState lua = new();
    private readonly List<LuaException> failures = [];
    private readonly GameObject host = new("host");

    public FrameTests()
    {
        ScriptBindings.Register(lua);
        lua.Failed = failures.Add;
        lua.Globals.Set("looper", host.AddComponent<LuaLooper>());
        host.GetComponent<LuaLooper>()!.State = lua;
    }

    /// <summary>
    /// The host goes first, while the state that its looper refers to is still open.
    /// </summary>
    public void Dispose()
    {
        EngineObject.DestroyNow(host);
        lua.Dispose();
    }

    [Fact]
    public void Frame_event_calls_all_subscribers_even_if_one_fails()
    {
        lua.DoString("""
            log = ""
            local owner = { name = "o" }
            function owner:late(seconds) log = log .. self.name .. (seconds > 0 and "+" or "-") end
            OnFrame:Add(function() error("oops") end)
            OnFrame:Add(function() log = log .. "1" end)
            OnLateFrame:Add(owner.late, owner)
            """);
        // Each frame the first subscriber fails, the second adds "1", and the late one adds "o+"
        // because the time is above zero. Two frames give "1o+1o+" and two failures, so a failing
        // subscriber stays subscribed.
        GameLoop.RunFrame(0.016);
        GameLoop.RunFrame(0.016);

        Assert.Equal("1o+1o+", lua.Globals.Get<string>("log"));
        Assert.Equal(2, failures.Count);
        Assert.All(failures, failure => Assert.EndsWith("oops", failure.Message));
    }

    [Fact]
    public void Frame_event_skips_a_subscriber_that_an_earlier_one_removes()
    {
        lua.DoString("""
            log = ""
            local function second() log = log .. "2" end
            OnFrame:Add(function() log = log .. "1" OnFrame:Remove(second) end)
            OnFrame:Add(second)
            """);
        // second is already subscribed when the first frame begins, but is removed before its
        // turn. Only the first subscriber writes, once in each frame.
        GameLoop.RunFrame(0.016);
        GameLoop.RunFrame(0.016);
        Assert.Equal("11", lua.Globals.Get<string>("log"));
    }

    [Fact]
    public void Subscribing_nil_is_an_error_of_the_line_that_does_it()
    {
        lua.DoString("\nOnFrame:Add(update)");
        Assert.Contains(":2: ", Assert.Single(failures).Message);
    }

    [Fact]
    public void Lua_function_runs_as_a_routine_of_a_component()
    {
        lua.DoString("""
            steps = 0
            looper:StartRoutine(function()
              steps = 1
              coroutine.yield()
              steps = 2
              coroutine.yield(WaitSeconds(0.25))
              steps = 3
              error("ends badly")
            end)
            """);
        var seen = new List<int>();
        // Reads steps before each frame. Starting the routine runs it up to its first yield, so
        // the first value is 1. The first frame sets 2 and begins the wait of 0.25 seconds; three
        // more frames of 0.1 make 0.3, so the fourth frame sets 3.
        for (int frame = 0; frame < 5; frame++)
        {
            seen.Add(lua.Globals.Get<int>("steps"));
            GameLoop.RunFrame(0.1);
        }

        Assert.Equal([1, 2, 2, 2, 3], seen);
        var failure = Assert.Single(failures);
        Assert.EndsWith("ends badly", failure.Message);
        Assert.Contains("in function", failure.StackTrace);
    }

    /// <summary>The second routine holds a reference to itself, and stops itself.</summary>
    [Theory]
    [InlineData("looper:StartRoutine(function() coroutine.yield() print(thing) end):Stop()")]
    [InlineData("local own own = looper:StartRoutine(function() coroutine.yield() print(thing) own:Stop() coroutine.yield() end)")]
    public void Stopped_routine_without_references_is_collected(string routine)
    {
        // held has weak keys, and the routine's function captures thing. The entry therefore
        // disappears only when the routine itself has been collected.
        lua.DoString($$"""
            held = setmetatable({}, { __mode = "k" })
            local thing = {}
            held[thing] = true
            {{routine}}
            """);
        bool freed = false;
        // Routine and script hold each other across two garbage collectors, so one round may not
        // be enough. Each round runs a frame, in which the second routine stops itself, then
        // collects in Lua and in C# and waits for finalizers, whose releases the next Lua
        // collection can use.
        for (int i = 0; i < 10 && !freed; i++)
        {
            GameLoop.RunFrame(0.1);
            lua.Collect(CollectorAction.Collect);
            GC.Collect();
            GC.WaitForPendingFinalizers();
            freed = (bool)lua.DoString("return next(held) == nil")![0]!;
        }

        Assert.True(freed);
    }

    [Fact]
    public void Stopped_routine_can_be_resumed_by_a_script()
    {
        lua.DoString("kept = looper:StartRoutine(function() coroutine.yield() steps = 1 coroutine.yield() steps = 2 end)");
        GameLoop.RunFrame(0.1);
        // The global kept still refers to the routine, so the collection must not destroy it. The
        // frame after it must leave steps at 1.
        lua.DoString("kept:Stop()");
        lua.Collect(CollectorAction.Collect);
        GameLoop.RunFrame(0.1);
        Assert.Equal(1, lua.Globals.Get<int>("steps"));

        // A resumed routine runs without a reference from a script.
        lua.DoString("kept:Resume() kept = nil");
        lua.Collect(CollectorAction.Collect);
        GameLoop.RunFrame(0.1);
        GameLoop.RunFrame(0.1);
        Assert.Equal(2, lua.Globals.Get<int>("steps"));
    }

    [Fact]
    public void Routine_that_starts_itself_endlessly_causes_a_stack_overflow_error()
    {
        // StartRoutine runs a function at once until it yields, so each start nests in the one
        // before. ends is set only after an inner start has returned, which shows that the
        // overflow ends the innermost call and the outer ones go on.
        lua.DoString("function again() looper:StartRoutine(again) ends = true end looper:StartRoutine(again)", "=recursion");
        Assert.True(lua.Globals.Get<bool>("ends"));
        var failure = Assert.Single(failures);
        Assert.Contains("stack overflow", failure.Message);
        Assert.Contains("recursion:1:", failure.StackTrace);
    }

    [Theory]
    [InlineData("spin()")]
    [InlineData("coroutine.wrap(spin)()")]
    public void Call_stack_of_a_running_script_can_be_read_from_another_thread(string call)
    {
        // No script is running yet, so there is no answer within the millisecond.
        Assert.Null(lua.DescribeRunningScript(TimeSpan.FromMilliseconds(1)));

        // Keeps the script's loop going, since it spins while volume is above 1.
        Sample.volume = 2;
        string answer = "";
        var watchdog = new Thread(() =>
        {
            // Many requests, so that they interrupt the script at every instruction. The watchdog would stop it after ten seconds.
            int answers = 0;
            for (long end = Environment.TickCount64 + 5000; answers < 3000 && Environment.TickCount64 < end;)
            {
                string next = lua.DescribeRunningScript(TimeSpan.FromMilliseconds(100)) ?? "";
                if (!next.Contains("spinner:2:")) continue;
                answer = next;
                answers++;
            }

            // Ends the loop in the script. Without this, DoString wouldn't return until the script
            // is stopped, which would count as a failure.
            Sample.volume = 0.5f;
        });
        watchdog.Start();
        lua.DoString($"\nlocal function spin() while Scripting.Tests.Sample.volume > 1 do end end\n{call}", "=spinner");
        watchdog.Join();

        Assert.Contains("spinner:2:", answer);
        Assert.Empty(failures);
    }
}
