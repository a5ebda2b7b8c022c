/*
 * Checks when routines advance, relative to StartRoutine, to frames and to the life of their
 * component. The enumerators below write to the list of steps as they go, so its content after
 * each frame shows how far a routine has come. StartRoutine runs a routine at once up to its first
 * wait; GameLoop.RunFrame carries it on from there. Each test has its own owner component, and
 * Dispose destroys what is left of the scene.
 */
using System.Collections;

namespace Engine.Tests.Loop;

public sealed class RoutineTests : IDisposable
{
    private readonly List<string> steps = [];
    private readonly Behaviour owner = new GameObject().AddComponent<Owner>();

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void An_outer_routine_continues_in_the_frame_in_which_the_nested_one_ends()
    {
        owner.StartRoutine(Outer());
        // No frame has run yet: the start alone enters the nested routine and gets to its first
        // null.
        Assert.Equal(["outer 1", "inner 1"], steps);
        GameLoop.RunFrame(0.01);
        // The outer routine must not lose a frame when the inner one ends.
        Assert.Equal(["outer 1", "inner 1", "inner 2", "outer 2"], steps);
    }

    [Fact]
    public void A_routine_that_yields_null_continues_in_the_next_frame()
    {
        // The routine starts in the middle of a frame and writes "1". It must not be continued
        // later in that same frame, which would add "2" too early.
        owner.After(0, () => owner.StartRoutine(Count()));
        GameLoop.RunFrame(0.01);
        Assert.Equal(["1"], steps);
        GameLoop.RunFrame(0.01);
        Assert.Equal(["1", "2"], steps);
    }

    [Fact]
    public void A_routine_can_be_stopped_resumed_and_stepped_manually()
    {
        var routine = owner.StartRoutine(Count());
        routine.Stop();
        GameLoop.RunFrame(0.01);
        Assert.Equal(["1"], steps);

        // Resume only lets the frames carry the routine on again; it goes on behind "1" instead of
        // starting over.
        routine.Resume();
        GameLoop.RunFrame(0.01);
        Assert.Equal(["1", "2"], steps);

        // Step advances without a frame. The first call writes "3", the next one reaches the end
        // and returns false.
        while (routine.Step()) { }
        Assert.Equal(["1", "2", "3"], steps);
        Assert.True(routine.IsDone);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Resuming_a_routine_has_no_effect_while_its_object_is_inactive_or_after_the_destruction_of_its_component(bool isDestroyed)
    {
        var routine = owner.StartRoutine(Count());
        if (isDestroyed) EngineObject.DestroyNow(owner);
        else owner.GameObject.SetActive(false);
        // Must be ignored in both cases, so the frame below adds nothing.
        routine.Resume();
        GameLoop.RunFrame(0.01);
        Assert.Equal(["1"], steps);
        // A destroyed component can't come back, but an inactive object can, and its routine then
        // goes on where it was.
        if (isDestroyed) return;

        owner.GameObject.SetActive(true);
        routine.Resume();
        GameLoop.RunFrame(0.01);
        Assert.Equal(["1", "2"], steps);
    }

    [Fact]
    public void A_routine_started_by_OnDestroy_ends_with_the_component()
    {
        owner.GameObject.AddComponent<LastWords>().Steps = Count();
        // OnDestroy starts the routine, which writes "1" at once. The component is gone by the
        // next frame, so "2" must not follow.
        EngineObject.DestroyNow(owner.GameObject.GetComponent<LastWords>());
        GameLoop.RunFrame(0.01);
        Assert.Equal(["1"], steps);
    }

    [Fact]
    public void An_endless_routine_that_yields_without_waiting_is_suspended_until_the_next_frame_and_can_stop_itself()
    {
        int count = 0, last = -1;
        Routine? routine = null;
        routine = owner.StartRoutine(Endless());
        // Reaching this line already shows that the start returns although the routine never
        // waits.
        int first = count;
        GameLoop.RunFrame(0.01);
        Assert.InRange(count, first + 1, int.MaxValue);

        // The routine stops itself three rounds into the next frame. An equal count afterwards
        // shows that no further round ran after Stop.
        last = count + 3;
        GameLoop.RunFrame(0.01);
        Assert.Equal(last, count);

        IEnumerator Endless()
        {
            while (true)
            {
                // The variable is still null during the first run, inside StartRoutine, but last
                // is -1 then and count is at least 1, so it isn't used.
                if (++count == last) routine!.Stop();
                // An empty enumerator ends immediately, so this yield gives no reason to wait for
                // a frame.
                yield return Array.Empty<int>().GetEnumerator();
            }
        }
    }

    [Fact]
    public void An_invalid_fixed_time_step_or_time_scale_is_refused()
    {
        Assert.Throws<ArgumentOutOfRangeException>(static () => Time.FixedStep = 0);
        Assert.Throws<ArgumentOutOfRangeException>(static () => Time.TimeScale = float.PositiveInfinity);
        // The refused values must not have been stored; the loop still has to run a frame.
        GameLoop.RunFrame(0.01);
    }

    [Fact]
    public void WaitSeconds_resumes_a_routine_after_that_time_unless_its_object_is_deactivated()
    {
        owner.StartRoutine(After(0.05f));
        // After 0.03 seconds the wait of 0.05 isn't over; after 0.06 it is.
        GameLoop.RunFrame(0.03);
        Assert.Empty(steps);
        GameLoop.RunFrame(0.03);
        Assert.Equal(["over"], steps);

        owner.StartRoutine(After(0.01f));
        // The wait of 0.01 would end within the next frame, but the inactive object must not
        // continue its routine.
        owner.GameObject.SetActive(false);
        GameLoop.RunFrame(0.03);
        Assert.Equal(["over"], steps);
    }

    [Fact]
    public void A_failed_routine_calls_Release_of_its_enumerator()
    {
        // The array holds a single 0 and Select is lazy, so the division fails only when the
        // routine advances the inner enumerator, not here.
        var holding = new Holding(new int[1].Select(static zero => 1 / zero).GetEnumerator());
        var routine = owner.StartRoutine(holding);
        // The inner failure ends the whole routine: the outer enumerator is released once, and a
        // further step does nothing.
        Assert.Equal((1, true, false), (holding.Rests, routine.IsDone, routine.Step()));
    }

    private IEnumerator Outer()
    {
        steps.Add("outer 1");
        yield return Inner();
        steps.Add("outer 2");
    }

    private IEnumerator Inner()
    {
        steps.Add("inner 1");
        yield return null;
        steps.Add("inner 2");
    }

    private IEnumerator Count()
    {
        for (int i = 1; i <= 3; i++)
        {
            steps.Add($"{i}");
            yield return null;
        }
    }

    private IEnumerator After(float seconds)
    {
        yield return new WaitSeconds(seconds);
        steps.Add("over");
    }

    private sealed class Owner : Behaviour;

    private sealed class LastWords : Behaviour
    {
        public IEnumerator Steps { get; set; } = null!;

        protected internal override void OnDestroy() => StartRoutine(Steps);
    }

    /// <summary>
    /// Hands out the failing enumerator and never ends by itself, so only the failure can finish
    /// the routine. Rests counts the calls of Release.
    /// </summary>
    private sealed class Holding(IEnumerator inner) : IReleasableRoutine
    {
        public int Rests { get; private set; }

        public object Current => inner;

        public bool MoveNext() => true;

        public void Reset() => throw new NotSupportedException();

        public void Release(Routine routine) => Rests++;
    }
}
