namespace Engine.Loop;

/// <summary>A condition that a routine can yield: the routine resumes once it is over.</summary>
[Exposed]
public interface IWait
{
    [Exposed] bool KeepWaiting { get; }
}
