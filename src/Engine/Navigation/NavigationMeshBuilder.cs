using Engine.Navigation.Building;
using Engine.Physics;

namespace Engine.Navigation;

/// <summary>Builds a navigation mesh from colliders: for the packer, or at run time for a <see cref="NavigationSurface"/>.</summary>
/// <remarks>
/// Each tile is voxelized: surfaces that aren't too steep and have enough room above them are walkable. The walkable area is reduced by the
/// agent's radius around walls and edges, then outlined and split into convex polygons.
/// </remarks>
public sealed class NavigationMeshBuilder(NavigationSettings settings)
{
    private readonly List<Vector3> vertices = [];
    private readonly List<int> indices = [];
    private readonly List<Solid> solids = [];

    /// <summary>Adds the enabled colliders of an object and its active children in the given layers. Leaves out triggers, character controllers
    /// and simulated bodies.</summary>
    public void Add(GameObject root, LayerMask layers) => ColliderGeometry.Add(this, root, layers);

    /// <summary>Adds triangles. Agents can walk only on their front, where the vertices run clockwise.</summary>
    /// <param name="corners">Three vertex indices per triangle.</param>
    /// <param name="placement">Transforms the points to world space.</param>
    public void AddTriangles(ReadOnlySpan<Vector3> points, ReadOnlySpan<int> corners, in Matrix4x4 placement)
    {
        int first = vertices.Count;
        foreach (var point in points) vertices.Add(Vector3.Transform(point, placement));
        bool mirrored = placement.GetDeterminant() < 0;
        for (int i = 0; i < corners.Length; i += 3)
        {
            indices.Add(first + corners[i]);
            indices.Add(first + corners[mirrored ? i + 2 : i + 1]);
            indices.Add(first + corners[mirrored ? i + 1 : i + 2]);
        }
    }

    /// <summary>Adds a closed solid. Agents can walk on it, but not inside.</summary>
    internal void AddSolid(in Solid solid) => solids.Add(solid);

    /// <summary>Builds the mesh on all cores, and returns when it is complete. May be called on any thread.</summary>
    public NavigationMeshData Build()
    {
        var ground = new CollisionMesh([.. vertices], [.. indices]);
        var all = indices.Count == 0 ? Bounds.Empty : ground.Bounds;
        var bodies = solids.ConvertAll(static solid => new Body(ColliderGeometry.Triangulate(solid)));
        foreach (var body in bodies) all = all.Include(body.Box);
        if (all.IsEmpty) return new NavigationMeshData { Settings = settings };

        int left = (int)MathF.Floor(all.Min.X / settings.TileSize), right = (int)MathF.Floor(all.Max.X / settings.TileSize);
        int near = (int)MathF.Floor(all.Min.Z / settings.TileSize), far = (int)MathF.Floor(all.Max.Z / settings.TileSize);
        int width = right - left + 1;
        var tiles = new NavigationTile[width * (far - near + 1)];
        Parallel.For(0, tiles.Length, index => tiles[index] = BuildTile(left + (index % width), near + (index / width), ground, bodies));
        var data = new NavigationMeshData { Settings = settings, Tiles = [.. tiles.Where(static tile => tile.Areas.Length > 0)] };

        var mesh = new NavigationMesh();
        mesh.Add(data);
        mesh.Update([], []);
        return mesh.DropSmall(data, settings.SmallestArea).Prepare();
    }

    private NavigationTile BuildTile(int x, int z, CollisionMesh ground, List<Body> bodies)
    {
        // The tile includes a margin with the walls and edges that agents inside it keep away from, as its neighbours do.
        int margin = (int)MathF.Ceiling(settings.AgentRadius / settings.CellSize) + 2;
        float edge = margin * settings.CellSize;
        var corner = new Vector2(x, z) * settings.TileSize;
        var land = new Bounds(
            new Vector3(corner.X - edge, float.MinValue, corner.Y - edge),
            new Vector3(corner.X + settings.TileSize + edge, float.MaxValue, corner.Y + settings.TileSize + edge));
        var columns = new VoxelHeightfield(corner - new Vector2(edge), settings.CellSize, settings.TileCells + (margin * 2), settings.StepHeight);
        Fill(columns, land, ground, bodies);

        var tile = new NavigationTile { X = x, Z = z };
        var maker = new TileMaker(corner, settings.CellSize);
        foreach (var sheet in WalkableRegion.Find(new CompactHeightfield(columns, settings), margin)) maker.Add(sheet);
        maker.Fill(tile);
        return tile;
    }

    private void Fill(VoxelHeightfield columns, in Bounds land, CollisionMesh ground, List<Body> bodies)
    {
        float levelEnough = MathF.Cos(settings.MaxSlope * Mathx.DegreesToRadians);
        var found = new List<Triangle>();
        ground.Find(land, found);
        foreach (var triangle in found) columns.Add(triangle.A, triangle.B, triangle.C, triangle.Normal.Y >= levelEnough);

        foreach (var (corners, box) in bodies)
        {
            if (!box.Overlaps(land)) continue;
            for (int i = 0; i < corners.Length; i += 3)
            {
                var triangle = new Triangle(0, corners[i], corners[i + 1], corners[i + 2]);
                columns.AddToSolid(triangle.A, triangle.B, triangle.C, triangle.Normal.Y >= levelEnough);
            }

            columns.EndSolid();
        }
    }

    /// <summary>The surface of a solid as triangles, three vertices each, and its bounding box.</summary>
    private readonly record struct Body(Vector3[] Corners, Bounds Box)
    {
        public Body(Vector3[] corners) : this(corners, Bounds.Of(corners))
        {
        }
    }
}
