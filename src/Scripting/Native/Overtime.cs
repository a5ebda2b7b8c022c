using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Scripting.Native;

/// <summary>Stops scripts that never come back.</summary>
/// <remarks>
/// Another thread looks now and then whether the same call of the program still runs, which costs the script nothing. Only
/// after <see cref="Patience"/> are its instructions counted, and the time between them, of which little counts at once: what
/// the program itself takes is hardly held against a script. One that goes on regardless gets an error at every further
/// instruction, until the call is over. The next has to be quicker, since what never ends may be called with every frame.
/// </remarks>
internal sealed unsafe class Overtime : IDisposable
{
    private const int InstructionsAtOnce = 10;
    private const int MostInstructions = 20_000_000;

    private static readonly TimeSpan seldom = TimeSpan.FromMilliseconds(200);
    private static readonly TimeSpan often = TimeSpan.FromMilliseconds(5);

    /// <summary>
    /// Raises an error, and is no code of C#, whose frames no error may cross. What Lua tells a hook begins with the
    /// number of the event, which this takes for its text.
    /// </summary>
    private static readonly delegate* unmanaged[Cdecl]<nint, nint, void> raise =
        (delegate* unmanaged[Cdecl]<nint, nint, void>)NativeLibrary.GetExport(StandardLibraries.Library, "luaL_error");

    private readonly Whereabouts whereabouts;
    private readonly Lock changing = new();
    private readonly Timer timer;
    private long watched;
    private long since;
    private int instructions;
    private long lastCount;
    private long counted;
    private int stops;
    private bool isTold;

    public Overtime(Whereabouts whereabouts)
    {
        this.whereabouts = whereabouts;
        timer = new Timer(static overtime => ((Overtime)overtime!).Look(), this, seldom, seldom);
    }

    /// <summary>How long a call may take before its instructions are counted.</summary>
    public TimeSpan Patience { get; set; } = TimeSpan.FromSeconds(10);

    private long PatienceLeft => (long)Patience.TotalMilliseconds >> (2 * Math.Min(stops, 10));

    /// <summary>Where the script was when it was stopped; null as long as the present call goes on.</summary>
    public string? Report { get; private set; }

    /// <summary>Grows when the program begins a call, and when that has ended: an odd number while one runs.</summary>
    public long Calls { get; set; }

    /// <summary>A script that is stopped fails in many places.</summary>
    public bool IsFirstFailure() => !Interlocked.Exchange(ref isTold, true);

    /// <summary>A call that was stopped is over: the next one may run.</summary>
    public void Forgive()
    {
        lock (changing)
        {
            (Report, isTold) = (null, false);
            stops++;
            whereabouts.SetHook(null, 0);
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
            if (Report is null) whereabouts.SetHook(&Count, InstructionsAtOnce);
            // Each finalizer is spared until somebody objects, and there may be a million of them.
            else while (Calls == call) whereabouts.SetHook(raise, 1);
            timer.Change(Report is null ? seldom : often, seldom);
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Count(nint lua, nint activation)
    {
        var overtime = LuaState.Of(lua).Overtime;
        if (overtime.Calls != overtime.watched)
        {
            Lua.SetHook(lua, null, 0, 0);
        }
        else if (overtime.Report is not null || overtime.IsTooMuch())
        {
            overtime.Report ??= "The script doesn't come back, and was stopped.\n" + overtime.whereabouts.Describe(lua);
            Lua.SetHook(lua, raise, Lua.CountHook, 1);
        }
    }

    private bool IsTooMuch()
    {
        long now = Environment.TickCount64, most = PatienceLeft + 1000;
        if (instructions > 0) counted += Math.Min(now - lastCount, most / 20);
        lastCount = now;
        return (instructions += InstructionsAtOnce) >= MostInstructions || counted >= most;
    }
}
