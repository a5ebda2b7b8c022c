namespace KX.Manager;

/// <summary>Hears from the updaters how they get on.</summary>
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
