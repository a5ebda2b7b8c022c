namespace KX.Entites;

/// <summary>A horse, or whatever else one rides on.</summary>
[Exposed]
public class EntityMount : MovableEntity
{
    /// <param name="moveSpeed">That of its rider.</param>
    [Exposed]
    public void StartMoveAnim(float moveSpeed)
    {
    }
}
