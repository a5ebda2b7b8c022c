namespace KX.Manager;

/// <summary>Hears from the updaters how they get on.</summary>
[Exposed]
public class UpdaterModel
{
    [Exposed]
    public virtual void ReportError(UpdaterErrorType errorType, string file, string error)
    {
    }
}
