using System.Collections;

namespace Engine.Loop;

/// <summary>A coroutine: runs over several frames, written as an enumerator that yields what it waits for.</summary>
/// <remarks>
/// It may yield null (waits for the next frame), an <see cref="IWait"/>, a <see cref="WaitFixedStep"/>, a <see cref="WaitEndOfFrame"/>,
/// another routine, or a nested enumerator, which then runs first. Anything else counts as null.
/// </remarks>
[Exposed]
public sealed class Routine : IWait
{
    /// <summary>
    /// The maximum number of consecutive steps without a wait. Then the routine continues in the next frame, so that an endless
    /// loop doesn't freeze the game.
    /// </summary>
    private const int MaxStepsWithoutWait = 1000;

    private readonly Behaviour owner;
    private readonly Stack<IEnumerator> steps = new();
    private object? waitingFor;
    private Routine? follower;
    private int lastFrame = -1;
    private bool stepping;
    private bool stopped;

    internal Routine(IEnumerator start, Behaviour owner)
    {
        this.owner = owner;
        steps.Push(start);
    }

    /// <summary>Whether the routine has completed or failed. A stopped routine is not done.</summary>
    [Exposed] public bool IsDone => steps.Count == 0 || Error is not null;

    /// <summary>The exception that ended the routine, or null. It is already logged.</summary>
    public Exception? Error { get; private set; }

    bool IWait.KeepWaiting => !IsOver;

    internal bool IsOver => IsDone || stopped;

    internal RoutineMoment Moment => waitingFor switch
    {
        WaitFixedStep => RoutineMoment.FixedStep,
        WaitEndOfFrame => RoutineMoment.EndOfFrame,
        _ => RoutineMoment.Frame,
    };

    /// <summary>Pauses the routine. <see cref="Resume"/> continues at the same point. Routines that wait for this one continue without it.</summary>
    [Exposed]
    public void Stop()
    {
        stopped = true;
        owner.Forget(this);
        if (!stepping) Rest();
    }

    /// <summary>
    /// Continues a stopped routine: not at once, but when its wait is over. Does nothing while its object is inactive or after its destruction.
    /// </summary>
    [Exposed]
    public void Resume()
    {
        if (IsDone || !stopped || !owner.CanRunRoutines) return;
        stopped = false;
        foreach (var step in steps)
            if (step is IReleasableRoutine resting) resting.Wake();
        owner.Remember(this);
        RoutineRunner.Add(this);
    }

    /// <summary>
    /// Runs the next step immediately, regardless of what the routine waits for. Returns false when it has ended, or if this is
    /// called from within the routine.
    /// </summary>
    [Exposed]
    public bool Step()
    {
        if (IsDone || stepping) return false;
        stepping = true;
        try
        {
            RunStep();
        }
        catch (Exception exception)
        {
            Error = exception;
            Log.Exception(exception, owner);
        }
        finally
        {
            stepping = false;
        }

        if (stopped || Error is not null) Rest();
        if (!IsDone) return true;
        owner.Forget(this);
        follower?.ResumeAfter(this);
        return false;
    }

    internal void Begin()
    {
        lastFrame = Time.FrameCount;
        if (Step()) RoutineRunner.Add(this);
    }

    internal void Advance()
    {
        if (IsOver || owner.IsSuspended || waitingFor is IWait { KeepWaiting: true }) return;
        if (lastFrame == Time.FrameCount && Moment == RoutineMoment.Frame) return;
        lastFrame = Time.FrameCount;
        Step();
    }

    private void Rest()
    {
        foreach (var step in steps)
            if (step is IReleasableRoutine resting) resting.Release(this);
    }

    private void RunStep()
    {
        waitingFor = null;
        bool wasStopped = stopped;
        for (int i = 0; i < MaxStepsWithoutWait && stopped == wasStopped && steps.TryPeek(out var current); i++)
        {
            if (!current.MoveNext())
            {
                // The outer enumerator continues in the frame in which the nested one ends.
                steps.Pop();
                continue;
            }

            switch (current.Current)
            {
                case Routine { IsOver: true }:
                case Operation { IsDone: true }:
                    continue;
                case Routine other:
                    other.follower = this;
                    waitingFor = other;
                    return;
                case IEnumerator nested:
                    steps.Push(nested);
                    continue;
                case var other:
                    waitingFor = other;
                    return;
            }
        }
    }

    private void ResumeAfter(Routine finished)
    {
        if (ReferenceEquals(waitingFor, finished) && !stopped) Advance();
    }
}
