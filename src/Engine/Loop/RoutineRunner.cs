namespace Engine.Loop;

/// <summary>The points of a frame at which routines can be resumed.</summary>
internal enum RoutineMoment
{
    Frame,
    FixedStep,
    EndOfFrame,
}

/// <summary>Advances the running routines, each at the point of the frame for which it waits.</summary>
internal static class RoutineRunner
{
    private static readonly List<Routine> running = [];

    public static void Add(Routine routine)
    {
        if (!running.Contains(routine)) running.Add(routine);
    }

    public static void Advance(RoutineMoment moment)
    {
        // Routines started during the loop have already run their first step.
        int count = running.Count;
        for (int i = 0; i < count; i++)
            if (running[i].Moment == moment) running[i].Advance();

        if (moment == RoutineMoment.EndOfFrame) running.RemoveAll(static routine => routine.IsOver);
    }
}
