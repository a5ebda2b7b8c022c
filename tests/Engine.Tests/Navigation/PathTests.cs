/*
 * Builds navigation meshes from colliders and checks the paths that NavigationWorld finds on them.
 * Colliders have to be in the scene before a surface is built, and later ones need another build,
 * while obstacles and links take effect on the next query. The queries fill the one path object of
 * the test, so a result has to be checked before the next query. A query that returns false found
 * no path; a Partial path exists but stops short of its destination. Walk checks paths against the
 * colliders themselves and not against the mesh.
 */
using Engine.Assets;
using Engine.Navigation;
using Engine.Physics;
using Engine.Tests.Physics;

namespace Engine.Tests.Navigation;

public sealed class PathTests : IDisposable
{
    private readonly NavigationPath path = new();

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>Fields with random walls, posts and ramps that end in the air: no path may touch an obstacle or lead over an edge.</summary>
    [Fact]
    public void Paths_in_random_worlds_avoid_walls_and_cliffs()
    {
        for (int seed = 0; seed < 12; seed++)
        {
            var random = new Random(seed);
            Box(new Vector3(30, -0.5f, 30), new Vector3(60, 1, 60));
            for (int i = 0; i < 45; i++)
            {
                // Every fifth block is a ramp, 12 m long and tilted by 18 degrees about a centre
                // at height 1: one end sinks into the ground, the other hangs nearly 3 m up. The
                // others are 3 m high and 0.3 to 9.3 m long, from posts to walls.
                bool ramp = i % 5 == 0;
                var block = Box(
                    new Vector3(random.NextSingle() * 60, ramp ? 1 : 1.5f, random.NextSingle() * 60),
                    ramp ? new Vector3(5, 0.4f, 12) : new Vector3(0.3f + (random.NextSingle() * 9), 3, 0.3f));
                block.Transform.Rotation = Mathx.Euler(ramp ? 18 : 0, random.NextSingle() * 360, 0);
            }

            var surface = new GameObject("surface").AddComponent<NavigationSurface>();
            surface.Build();
            int complete = 0;
            for (int i = 0; i < 60; i++)
            {
                var from = new Vector3(random.NextSingle() * 60, random.NextSingle() * 3, random.NextSingle() * 60);
                var to = new Vector3(random.NextSingle() * 60, random.NextSingle() * 3, random.NextSingle() * 60);
                // Random points may have no mesh nearby, so a failed query is skipped. The count
                // of complete paths keeps the test from passing on skipped queries alone.
                if (!NavigationWorld.FindPath(from, to, path)) continue;
                if (path.Status == PathStatus.Complete) complete++;
                Walk($"World {seed}, path {i}");
            }

            Assert.True(complete > 30, $"World {seed} has only {complete} complete paths.");
            // Dispose runs only after the last world, so each world has to be cleared here before
            // the next one is built.
            Scenes.DestroyAll();
        }
    }

    [Fact]
    public void Paths_change_storeys_only_on_stairs_and_end_at_gaps()
    {
        Box(new Vector3(10, -0.5f, 10), new Vector3(20, 1, 20));
        Box(new Vector3(10, 3.9f, 5), new Vector3(20, 0.2f, 6));
        // Each step stands on the ground and is 0.25 higher than the one before, so the last
        // reaches 16 * 0.25 = 4, the top of the upper floor.
        for (int step = 0; step < 16; step++)
            Box(new Vector3(2, (step + 1) * 0.125f, 19 - (step * 0.7f)), new Vector3(3, (step + 1) * 0.25f, 0.7f));
        new GameObject("surface").AddComponent<NavigationSurface>().Build();

        Assert.True(NavigationWorld.FindPath(new Vector3(15, 0, 5), new Vector3(15, 4, 5), path));
        Assert.Equal(PathStatus.Complete, path.Status);
        // The destination is straight above the start. By the stairs it is about 19 m to their
        // foot, 11 m up and 13.5 m back, near 44 m in all.
        Assert.InRange(path.Length, 35, 55);
        Assert.True(Vector3.Distance(new Vector3(15, 4, 5), path.Corners[^1]) < 0.1f);

        // The far side of a gap: the path ends at the edge.
        Box(new Vector3(10, 3.9f, 30), new Vector3(20, 0.2f, 6));
        // The new platform enters the mesh only with another build. Finish has to come before the
        // query, so that it sees the result.
        GameObject.Find("surface")!.GetComponent<NavigationSurface>()!.BuildInBackground().Finish();
        Assert.True(NavigationWorld.FindPath(new Vector3(15, 4, 5), new Vector3(15, 4, 30), path));
        Assert.Equal(PathStatus.Partial, path.Status);
        // The end may lie anywhere between the edge of the upper floor at Z = 8, less a margin,
        // and that of the ground at Z = 20. The far platform begins only at Z = 27.
        Assert.InRange(path.Corners[^1].Z, 7, 20);
        // A start far above any floor gives no path at all, not even a partial one.
        Assert.False(NavigationWorld.FindPath(new Vector3(15, 50, 5), new Vector3(15, 4, 30), path));
    }

    [Fact]
    public void Paths_on_a_deserialized_mesh_cross_a_gap_on_an_off_mesh_link_until_the_link_is_moved_away()
    {
        Box(new Vector3(10, 3.9f, 5), new Vector3(20, 0.2f, 6));
        Box(new Vector3(10, 3.9f, 30), new Vector3(20, 0.2f, 6));
        var surface = new GameObject("surface").AddComponent<NavigationSurface>();
        surface.Build();
        var link = new GameObject("link").AddComponent<NavigationLink>();
        link.Start = new Vector3(15, 4, 7);
        link.End = new Vector3(15, 4, 28);
        var stored = new DataWriter();
        // The mesh is replaced by its own stored copy while the link exists, so the link has to
        // connect to the new mesh as well.
        surface.Data!.Write(stored);
        surface.Data = NavigationMeshData.Read(new DataReader(stored.Written));
        Assert.True(NavigationWorld.FindPath(new Vector3(15, 4, 5), new Vector3(15, 4, 30), path));
        Assert.Equal(PathStatus.Complete, path.Status);
        Assert.InRange(path.Length, 24.9f, 26);

        // The ends of the link move with its object, here 20 m up and off the mesh. Taking the
        // same 20 m off the ends below puts them back where they were.
        link.Transform.Position = new Vector3(0, 20, 0);
        Assert.True(NavigationWorld.FindPath(new Vector3(15, 4, 5), new Vector3(15, 4, 30), path));
        Assert.Equal(PathStatus.Partial, path.Status);
        (link.Start, link.End) = (link.Start - new Vector3(0, 20, 0), link.End - new Vector3(0, 20, 0));
        Assert.True(NavigationWorld.FindPath(new Vector3(15, 4, 5), new Vector3(15, 4, 30), path));
        Assert.Equal(PathStatus.Complete, path.Status);
    }

    [Fact]
    public void A_path_to_a_destination_outside_the_mesh_ends_at_the_border_of_the_mesh()
    {
        Box(new Vector3(10, -0.5f, 10), new Vector3(20, 1, 20));
        new GameObject("surface").AddComponent<NavigationSurface>().Build();
        Assert.True(NavigationWorld.FindPath(new Vector3(10, 0, 10), new Vector3(1e7f, 0, 10), path));
        Assert.InRange(path.Corners[^1].X, 19, 20);
        // Unlike 1e7, a coordinate of 1e30 is not drawn back to the border but gives no path.
        Assert.False(NavigationWorld.FindPath(new Vector3(10, 0, 10), new Vector3(1e30f, 0, 10), path));
    }

    [Fact]
    public void Paths_lead_around_enabled_obstacles_at_their_current_position()
    {
        Box(new Vector3(10, -0.5f, 10), new Vector3(20, 1, 20));
        new GameObject("surface").AddComponent<NavigationSurface>().Build();
        var from = new Vector3(10, 0, 2);
        var to = new Vector3(10, 0, 18);
        Assert.True(NavigationWorld.FindPath(from, to, path));
        // Two corners, the start and the end, mean a straight path.
        Assert.Equal(2, path.Corners.Count);

        var obstacle = new GameObject("obstacle").AddComponent<NavigationObstacle>();
        obstacle.Size = new Vector3(10, 2, 1);
        obstacle.Transform.Position = new Vector3(10, 1, 10);
        Assert.True(NavigationWorld.FindPath(from, to, path));
        Assert.Equal(PathStatus.Complete, path.Status);
        // The way round is two slanting stretches of about 8.9 m and 2 m along the end of the
        // obstacle, 19.8 m in place of 16.
        Assert.InRange(path.Length, 19.5f, 21);
        Assert.True(NavigationWorld.SamplePosition(new Vector3(10, 0, 10), 5, out var hit));
        // The nearest free point is half the obstacle's depth, 0.5, and about as much again for
        // the agent away from its middle.
        Assert.InRange(MathF.Abs(hit.Position.Z - 10), 0.95f, 1.1f);

        // An obstacle across the whole field blocks the path; well above the ground, it blocks nothing.
        obstacle.Size = new Vector3(30, 2, 1);
        Assert.True(NavigationWorld.FindPath(from, to, path));
        Assert.Equal(PathStatus.Partial, path.Status);
        // The obstacle now spans heights 4 to 6, clear of an agent on the ground.
        obstacle.Transform.Position += new Vector3(0, 4, 0);
        Assert.True(NavigationWorld.FindPath(from, to, path));
        Assert.Equal(2, path.Corners.Count);
        // It goes back to the height at which it blocks, so that only disabling it can open the
        // path.
        obstacle.Transform.Position -= new Vector3(0, 4, 0);
        obstacle.Enabled = false;
        Assert.True(NavigationWorld.FindPath(from, to, path));
        Assert.Equal(2, path.Corners.Count);

        // An obstacle enabled and disabled between two queries still works the next time.
        obstacle.Enabled = true;
        obstacle.Enabled = false;
        Assert.True(NavigationWorld.FindPath(from, to, path));
        obstacle.Enabled = true;
        Assert.True(NavigationWorld.FindPath(from, to, path));
        Assert.Equal(PathStatus.Partial, path.Status);
    }

    [Fact]
    public void A_navigation_mesh_rebuilt_with_a_larger_agent_radius_keeps_a_larger_distance_from_obstacles()
    {
        Box(new Vector3(10, -0.5f, 10), new Vector3(20, 1, 20));
        var obstacle = new GameObject("obstacle").AddComponent<NavigationObstacle>();
        obstacle.Transform.Position = new Vector3(10, 0.5f, 10);
        var surface = new GameObject("surface").AddComponent<NavigationSurface>();
        foreach (float radius in (ReadOnlySpan<float>)[0.5f, 2])
        {
            surface.Settings.AgentRadius = radius;
            surface.Build();
            Assert.True(NavigationWorld.SamplePosition(new Vector3(10, 0, 10), 5, out var hit));
            // Half the width of the obstacle plus the radius: 1 m in the first pass, 2.5 m in the
            // second.
            Assert.Equal(0.5f + radius, Vector3.Distance(hit.Position, new Vector3(10, 0, 10)), 0.2f);
        }
    }

    [Fact]
    public void The_navigation_overlay_covers_the_mesh_at_the_height_of_the_ground()
    {
        new GameObject("hill").AddComponent<MeshCollider>().Mesh = Shapes.Ground(40, 40, 1, (x, z) => 2 * MathF.Sin(x * 0.3f));
        new GameObject("surface").AddComponent<NavigationSurface>().Build();
        var vertices = new List<Vector3>();
        var indices = new List<int>();
        NavigationWorld.Triangulate(vertices, indices);
        Assert.Equal(39 * 39, Area(), 1f);

        // Area reads these two lists, so the first mesh has to be gone before the overlay is
        // measured.
        vertices.Clear();
        indices.Clear();
        NavigationOverlay.Build(new Vector3(20, 0, 20), 100, 0.1f, vertices, indices);
        Assert.Equal(39 * 39, Area(), 1f);
        // The 0.1 is the lift given to Build above; the tolerance allows for flat triangles on a
        // curved hill.
        foreach (var vertex in vertices) Assert.Equal((2 * MathF.Sin(vertex.X * 0.3f)) + 0.1f, vertex.Y, 0.2f);

        // Y of the cross product is twice the area of a triangle seen from above, so slopes add
        // nothing to the sum. A clearly negative Y would be a triangle that faces down.
        float Area()
        {
            float sum = 0;
            for (int i = 0; i < indices.Count; i += 3)
            {
                var up = Vector3.Cross(vertices[indices[i + 1]] - vertices[indices[i]], vertices[indices[i + 2]] - vertices[indices[i]]);
                Assert.True(up.Y > -1e-4f);
                sum += up.Y / 2;
            }

            return sum;
        }
    }

    /// <summary>Follows the path in steps of 0.2 m: the ground may fall by at most 0.6 m in each, and nothing may be at chest height.</summary>
    /// <param name="name">The name of the path in error messages.</param>
    private void Walk(string name)
    {
        var at = path.Corners[0];
        // One place is enough, since a single collider in the way already fails the test.
        var nothing = new Collider[1];
        foreach (var corner in path.Corners)
        {
            while (Vector2.Distance(new Vector2(at.X, at.Z), new Vector2(corner.X, corner.Z)) > 1e-3f)
            {
                // The corner is taken at the current height, so the step is purely horizontal; the
                // height comes from the ground that the ray hits.
                var next = Mathx.MoveTowards(at, corner with { Y = at.Y }, 0.2f);
                // The ray starts 0.9 above the last ground height and is 1.5 long, so it ends 0.6
                // below it. Ground that lies deeper is missed and counts as a cliff.
                Assert.True(PhysicsWorld.Raycast(next + new Vector3(0, 0.9f, 0), -Vector3.UnitY, 1.5f, LayerMask.All, out var hit), $"{name} leads over a cliff at {next}.");
                at = hit.Point;
                Assert.True(PhysicsWorld.OverlapSphere(at + new Vector3(0, 1, 0), 0.15f, LayerMask.All, nothing) == 0, $"{name} leads into a wall at {at}.");
            }
        }
    }

    /// <summary>
    /// The position is the centre of the box, so its top is at position.Y + size.Y / 2. The object
    /// is returned so that a caller can rotate it.
    /// </summary>
    private static GameObject Box(Vector3 position, Vector3 size)
    {
        var box = new GameObject("box");
        box.Transform.Position = position;
        box.AddComponent<BoxCollider>().Size = size;
        return box;
    }
}
