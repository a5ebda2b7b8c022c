namespace Engine.Loop;

/// <summary>Something a routine can yield to be resumed once it is over.</summary>
[Exposed]
public interface IWait
{
    [Exposed] bool KeepWaiting { get; }
}
