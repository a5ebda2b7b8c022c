namespace Engine.Navigation;

/// <summary>The place on a navigation mesh that was found for a point.</summary>
/// <param name="Position">On the ground.</param>
/// <param name="Normal">Of the ground there.</param>
/// <param name="Distance">From the point that was asked for.</param>
/// <param name="Areas">The kinds of ground, one bit each. There is one kind.</param>
public readonly record struct NavigationHit(Vector3 Position, Vector3 Normal, float Distance, int Areas);
