namespace KX.Game;

/// <summary>Holds references to assets as long as its object exists. It doesn't destroy them, since others may still need them.</summary>
public class ObjectDestroyer : Behaviour
{
    public EngineObject?[] objs = [];

    protected override void OnDestroy() => objs = [];
}
