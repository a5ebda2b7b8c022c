namespace KX.Game;

/// <summary>Work that a <see cref="TaskQueuedScheduler"/> runs over several frames.</summary>
public interface ITaskBody
{
    void Run();

    /// <summary>Runs the next step. Returns whether the work is finished.</summary>
    bool Update();

    /// <summary>Releases what the task holds. The scheduler calls this only for tasks that it stops; for finished ones, the owner does.</summary>
    void Destroy();
}
