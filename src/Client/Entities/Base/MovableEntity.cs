namespace KX.Entites;

/// <summary>An entity that can move.</summary>
[Exposed]
public class MovableEntity : Entity
{ }
