namespace KX.Game;

/// <summary>Work that a <see cref="TaskQueuedScheduler"/> runs over several frames.</summary>
public interface ITaskBody
{
    void Run();

    /// <summary>Runs the next step. Returns whether the work is finished.</summary>
    bool Update();

    /// <summary>Releases what the task holds. Also called for tasks that are still running or queued.</summary>
    void Destroy();
}
