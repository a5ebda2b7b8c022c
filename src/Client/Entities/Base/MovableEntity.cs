namespace KX.Entites;

/// <summary>An entity that can move.</summary>
[Exposed]
public class MovableEntity : Entity
{
    /// <summary>Most can't jump.</summary>
    [Exposed] public virtual bool IsJumping() => false;
}
