namespace KX.Manager;

/// <summary>Knows where the files of updates lie, and whether there are to be updates at all.</summary>
public interface IUpdaterHandler
{
    bool enableUpdater { get; }
}
