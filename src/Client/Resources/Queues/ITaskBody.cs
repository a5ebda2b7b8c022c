namespace KX.Game;

/// <summary>Work that a <see cref="TaskQueuedScheduler"/> carries on over several frames.</summary>
public interface ITaskBody
{
    void Run();

    /// <summary>Goes on; true when the work is finished.</summary>
    bool Update();

    /// <summary>Gives back what the work holds.</summary>
    void Destroy();
}
