namespace KX.Entites;

/// <summary>The hero whom the player leads.</summary>
[Exposed]
public class EntityMainPlayer : MovableEntity
{
    /// <summary>The hero that is there now; null while there is none.</summary>
    [Exposed] public static EntityMainPlayer? p { get; private set; }

    protected override void OnAdded()
    {
        base.OnAdded();
        p = this;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (p == this) p = null;
    }
}
