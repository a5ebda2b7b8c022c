using System.Collections;

namespace Engine.Loop;

/// <summary>Steps that go on over several frames, written as an enumerator that yields what it waits for.</summary>
/// <remarks>
/// It may yield null (the next frame), an <see cref="IWait"/>, a <see cref="WaitFixedStep"/>, a <see cref="WaitEndOfFrame"/>,
/// another routine, or an enumerator, whose steps then run in between. Anything else counts as null.
/// </remarks>
[Exposed]
public sealed class Routine : IWait
{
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

    /// <summary>All steps have run, or one of them failed.</summary>
    [Exposed] public bool IsDone => steps.Count == 0 || Error is not null;

    /// <summary>What went wrong in the step that ended it early, or null. It is in the log already.</summary>
    public Exception? Error { get; private set; }

    bool IWait.KeepWaiting => !IsOver;

    internal bool IsOver => IsDone || stopped;

    internal RoutineMoment Moment => waitingFor switch
    {
        WaitFixedStep => RoutineMoment.FixedStep,
        WaitEndOfFrame => RoutineMoment.EndOfFrame,
        _ => RoutineMoment.Frame,
    };

    /// <summary>Stops for now; <see cref="Resume"/> goes on at the same place.</summary>
    [Exposed]
    public void Stop()
    {
        stopped = true;
        owner.Forget(this);
        if (!stepping) Rest();
    }

    /// <summary>Goes on where <see cref="Stop"/> left off, in the next frame.</summary>
    [Exposed]
    public void Resume()
    {
        if (IsDone || !stopped) return;
        stopped = false;
        owner.Remember(this);
        RoutineRunner.Add(this);
    }

    /// <summary>Runs the next step now, whatever the routine waits for. False when there is none left.</summary>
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
        if (IsOver || owner.IsAtRest || waitingFor is IWait { KeepWaiting: true }) return;
        if (lastFrame == Time.FrameCount && Moment == RoutineMoment.Frame) return;
        lastFrame = Time.FrameCount;
        Step();
    }

    private void Rest()
    {
        foreach (var step in steps)
            if (step is IRestingSteps resting) resting.Rest(this);
    }

    private void RunStep()
    {
        waitingFor = null;
        while (steps.TryPeek(out var current))
        {
            if (!current.MoveNext())
            {
                // Whoever waited for a nested enumerator goes on in the frame in which that ends.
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
