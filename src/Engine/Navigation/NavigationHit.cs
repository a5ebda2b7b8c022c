namespace Engine.Navigation;

/// <summary>The point on the navigation mesh that was found for a given position.</summary>
/// <param name="Position">On the ground.</param>
/// <param name="Normal">The normal of the ground.</param>
/// <param name="Distance">The distance from the given position.</param>
/// <param name="Areas">A bit mask of area types. There is only one type, so it is always 1.</param>
public readonly record struct NavigationHit(Vector3 Position, Vector3 Normal, float Distance, int Areas);
