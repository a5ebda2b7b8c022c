/*
 * Gives updaters a receiver whose message and error handlers do nothing and which only stores the
 * stage; UpdaterUIModel overrides them to fill the screen.
 */
namespace KX.Manager;

/// <summary>Receives the stages, messages and errors of the updaters.</summary>
[Exposed]
public class UpdaterModel
{
    [Exposed] public UpdaterStage stage { get; protected set; }

    [Exposed]
    public virtual void PushMessage(UpdaterMessage message, object? obj)
    {
    }

    [Exposed]
    public virtual void ReportError(UpdaterErrorType errorType, string file, string error)
    {
    }

    [Exposed] public virtual void ChangeStage(UpdaterStage stage) => this.stage = stage;
}
