namespace KX.Game;

/// <summary>Keeps assets for its object, and lets go of them when that goes: others may still need them.</summary>
public class ObjectDestroyer : Behaviour
{
    public EngineObject?[] objs = [];

    protected override void OnDestroy() => objs = [];
}
