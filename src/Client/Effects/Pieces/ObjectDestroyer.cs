namespace KX.Game;

/// <summary>Takes assets along when its object goes that nobody else needs.</summary>
public class ObjectDestroyer : Behaviour
{
    public EngineObject?[] objs = [];

    protected override void OnDestroy()
    {
        foreach (var asset in objs) EngineObject.Destroy(asset);
        objs = [];
    }
}
