using Engine.Navigation;
using Plane = Engine.Navigation.Plane;

namespace Crafts.Landscape;

/// <summary>The walkable heights of a navigation mesh as a grid with one value a metre.</summary>
public static class WalkableHeights
{
    /// <summary>
    /// Returns the walkable heights, row by row along x; null where nothing is walkable. Includes only the largest connected part of the mesh,
    /// and so no roofs.
    /// </summary>
    /// <param name="points">The number of grid points along each side, one metre apart, the first at the origin.</param>
    public static float?[] Find(NavigationMeshData navigation, int points)
    {
        var mesh = new NavigationMesh();
        mesh.Add(navigation);
        mesh.Update([], []);
        var pieces = Enumerable.Range(0, mesh.AreaCount).GroupBy(mesh.GetIsland, index => mesh.GetArea(index));
        var found = new float?[points * points];
        foreach (var area in pieces.MaxBy(static piece => piece.Sum(static area => area.Size)) ?? Enumerable.Empty<AreaShape>())
        {
            var (low, high) = (area.Bounds.Min, area.Bounds.Max);
            for (int z = Math.Max(0, (int)MathF.Ceiling(low.Z)); z <= Math.Min(points - 1, high.Z); z++)
            {
                for (int x = Math.Max(0, (int)MathF.Ceiling(low.X)); x <= Math.Min(points - 1, high.X); x++)
                {
                    if (!Plane.Contains(area.Corners, new Vector3(x, 0, z))) continue;
                    found[(z * points) + x] = area.Heights.GetHeight(x, z);
                }
            }
        }

        return found;
    }
}
