/*
 * Keeps the scheduled calls in one shared list, which RunDue goes through once a frame, in the
 * order of scheduling. Cancel only sets a flag; the entry leaves the list in the next RunDue.
 */
namespace Engine.Loop;

/// <summary>An action that runs once, after a delay in game time, unless it is cancelled or its behaviour is destroyed before.</summary>
public sealed class DelayedCall
{
    private static readonly List<DelayedCall> waiting = [];

    private readonly Behaviour owner;
    private readonly Action action;
    private readonly double dueTime;
    private bool cancelled;

    private DelayedCall(Behaviour owner, Action action, double dueTime)
    {
        this.owner = owner;
        this.action = action;
        this.dueTime = dueTime;
    }

    public void Cancel() => cancelled = true;

    internal static DelayedCall Schedule(Behaviour owner, float seconds, Action action)
    {
        var call = new DelayedCall(owner, action, Time.GameTime + seconds);
        waiting.Add(call);
        return call;
    }

    internal static void RunDue()
    {
        int kept = 0;
        // Calls that an action schedules land behind this count and wait for the next run.
        int count = waiting.Count;
        for (int i = 0; i < count; i++)
        {
            var call = waiting[i];
            if (call.cancelled || call.owner.IsDestroyed) continue;
            // A suspended owner delays an overdue call rather than losing it.
            if (call.dueTime > Time.GameTime || call.owner.IsSuspended)
            {
                waiting[kept++] = call;
                continue;
            }

            try
            {
                call.action();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, call.owner);
            }
        }

        // With 3 calls, 1 kept and 2 added meanwhile, removing 2 from index 1 leaves the kept and
        // the new ones.
        waiting.RemoveRange(kept, count - kept);
    }
}
