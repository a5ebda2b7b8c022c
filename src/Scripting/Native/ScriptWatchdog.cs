using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>A watchdog that stops scripts that run too long, such as endless loops.</summary>
/// <remarks>
/// A timer checks whether the same call from C# is still running, which costs the script nothing. Only after <see cref="Timeout"/>, a hook
/// counts the script's instructions and time. Long intervals count only in part, since they were probably spent in C#. A script that
/// exceeds the limit gets an error at every instruction until the call is over. Later calls have a shorter timeout, since an endless
/// script may be called in each frame.
/// </remarks>
internal sealed unsafe class ScriptWatchdog : IDisposable
{
    private const int InstructionsAtOnce = 10;
    private const int MaxInstructions = 20_000_000;

    private static readonly TimeSpan seldom = TimeSpan.FromMilliseconds(200);
    private static readonly TimeSpan often = TimeSpan.FromMilliseconds(5);

    /// <summary>
    /// The native <c>luaL_error</c>, as a hook that stops a script. An error raised in C# would skip a C# frame. The error message is
    /// meaningless, since it is read from the hook's event record.
    /// </summary>
    private static readonly delegate* unmanaged[Cdecl]<nint, nint, void> raise =
        (delegate* unmanaged[Cdecl]<nint, nint, void>)NativeLibrary.GetExport(StandardLibraries.Library, "luaL_error");

    private readonly StackSampler stackSampler;
    private readonly Lock changing = new();
    private readonly Timer timer;
    private long watched;
    private long since;
    private int instructions;
    private long lastCount;
    private long counted;
    private int stops;
    private bool isTold;

    public ScriptWatchdog(StackSampler stackSampler)
    {
        this.stackSampler = stackSampler;
        timer = new Timer(static watchdog => ((ScriptWatchdog)watchdog!).Look(), this, seldom, seldom);
    }

    /// <summary>How long a call may run before its instructions are limited. Each stopped call divides the effective time by 4, for good.</summary>
    public TimeSpan Timeout { get; set; } = TimeSpan.FromSeconds(10);

    private long PatienceLeft => (long)Timeout.TotalMilliseconds >> (2 * Math.Min(stops, 10));

    /// <summary>The error message with the stack trace of the stopped script; null while the current call isn't stopped.</summary>
    public string? Report { get; private set; }

    /// <summary>Incremented at the start and the end of each outermost call from C#: odd while one runs.</summary>
    public long Calls { get; set; }

    /// <summary>Returns true only the first time after a call was stopped: the script then fails in many places, but is reported once.</summary>
    public bool IsFirstFailure() => !Interlocked.Exchange(ref isTold, true);

    /// <summary>Lets scripts run again after a stopped call has ended, and reduces their timeout to a quarter.</summary>
    public void Reset()
    {
        lock (changing)
        {
            (Report, isTold) = (null, false);
            stops++;
            stackSampler.SetHook(null, 0);
        }
    }

    public void Dispose() => timer.Dispose();

    private void Look()
    {
        long call = Calls, now = Environment.TickCount64;
        if (call % 2 == 0 || call != watched)
        {
            (watched, since, instructions, counted) = (call, now, 0, 0);
            return;
        }

        if (now - since < PatienceLeft) return;
        lock (changing)
        {
            if (Report is null) stackSampler.SetHook(&Count, InstructionsAtOnce);
            // Lua disables hooks for each finalizer until they are allowed again, and there may be a million of them.
            else while (Calls == call) stackSampler.SetHook(raise, 1);
            timer.Change(Report is null ? seldom : often, seldom);
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Count(nint lua, nint activation)
    {
        var watchdog = LuaState.Of(lua).Watchdog;
        if (watchdog.Calls != watchdog.watched)
        {
            Lua.SetHook(lua, null, 0, 0);
        }
        else if (watchdog.Report is not null || watchdog.IsTooMuch())
        {
            watchdog.Report ??= "The script ran too long and was stopped.\n" + watchdog.stackSampler.Describe(lua);
            Lua.SetHook(lua, raise, Lua.CountHook, 1);
        }
    }

    private bool IsTooMuch()
    {
        long now = Environment.TickCount64, most = PatienceLeft + 1000;
        if (instructions > 0) counted += Math.Min(now - lastCount, most / 20);
        lastCount = now;
        return (instructions += InstructionsAtOnce) >= MaxInstructions || counted >= most;
    }
}
