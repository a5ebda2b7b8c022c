namespace Engine.Loop;

/// <summary>A condition that a routine can yield: the routine resumes in the first frame in which <see cref="KeepWaiting"/> is false.</summary>
[Exposed]
public interface IWait
{
    [Exposed] bool KeepWaiting { get; }
}
