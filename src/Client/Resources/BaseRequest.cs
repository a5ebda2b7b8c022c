namespace Framework;

/// <summary>What a load gives to whoever asked for it: the asset, until it is disposed of.</summary>
[Exposed]
public class BaseRequest(EngineObject? res) : IDisposable
{
    /// <summary>The loaded asset; null when there is none.</summary>
    [Exposed] public EngineObject? res { get; private set; } = res;

    [Exposed] public virtual void Dispose() => res = null;
}
