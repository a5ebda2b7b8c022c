/*
 * Checks rays, sweeps and overlap tests against results found in another way: distances worked out
 * by hand, a sweep followed in small steps, and a search through all colliders. The tests put
 * colliders into the scene, query PhysicsWorld and compare the hit or the contents of the buffer
 * passed in; Dispose clears the scene afterwards. The random tests have fixed seeds, so a failure
 * can be repeated, and their messages or round numbers lead to the case.
 */
using Engine.Assets;
using Engine.Physics;

namespace Engine.Tests.Physics;

public sealed class CastTests : IDisposable
{
    private const float Infinite = float.PositiveInfinity;

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>Sweeps against a box of side 2 around the origin, as a box collider and as a mesh. A distance of -1 means no hit.</summary>
    /// <param name="place">A description of the case.</param>
    /// <param name="tall">The length of the capsule's axis. Positive: upright; negative: along z; 0: a sphere.</param>
    [Theory]
    [InlineData("face", -3, 0.3f, 0.2f, 1, 0, 0, 0, 0.5f, 1.5f, -1, 0, 0)]
    [InlineData("face by a ray", -3, 0.3f, 0.2f, 1, 0, 0, 0, 0, 2, -1, 0, 0)]
    [InlineData("edge", -3, 1.3f, 0, 1, 0, 0, 0, 0.5f, 1.6f, -0.8f, 0.6f, 0)]
    [InlineData("corner", -3, 1.2f, 1.2f, 1, 0, 0, 0, 0.5f, 1.587689f, -0.824621f, 0.4f, 0.4f)]
    [InlineData("just past the corner", -3, 1.4f, 1.4f, 1, 0, 0, 0, 0.5f, -1, 0, 0, 0)]
    [InlineData("standing capsule on a face", -3, -0.5f, 0, 1, 0, 0, 1, 0.5f, 1.5f, -1, 0, 0)]
    [InlineData("standing capsule, its foot over the edge", -3, 1.3f, 0, 1, 0, 0, 1, 0.5f, 1.6f, -0.8f, 0.6f, 0)]
    [InlineData("capsule taller than the box", -3, -2, 0, 1, 0, 0, 4, 0.5f, 1.5f, -1, 0, 0)]
    [InlineData("capsule falling flat on the top", 0.2f, 3, -2, 0, -1, 0, -4, 0.5f, 1.5f, 0, 1, 0)]
    [InlineData("from inside", 0, 0, 0, 1, 0, 0, 0, 0.2f, -1, 0, 0, 0)]
    [InlineData("sunk into the face", -1.2f, 0, 0, 1, 0, 0, 0, 0.5f, -1, 0, 0, 0)]
    [InlineData("touching and pressing on", -1.5f, 0, 0, 1, 0, 0, 0, 0.5f, 0, -1, 0, 0)]
    [InlineData("touching and leaving", -1.5f, 0, 0, -1, 0, 0, 0, 0.5f, -1, 0, 0, 0)]
    public void Sweeps_hit_a_box_at_the_exact_distance_and_normal(
        string place, float x, float y, float z, float dx, float dy, float dz, float tall, float radius, float distance, float nx, float ny, float nz)
    {
        var box = new GameObject("box").AddComponent<BoxCollider>();
        box.Size = new Vector3(2);
        Check();
        // Leaves only the mesh for the second check, which must give the same results as the box.
        box.Enabled = false;
        new GameObject("mesh").AddComponent<MeshCollider>().Mesh = Shapes.Cube(2);
        Check();

        void Check()
        {
            // In the case "edge", the center passes 0.3 above the edge, so a radius of 0.5 touches
            // it 0.4 before x = -1: the distance is 2 - 0.4 = 1.6 and the normal (-0.4, 0.3) /
            // 0.5. Just past the corner, the center is 0.4 away in two directions, about 0.57, and
            // misses.
            var from = new Vector3(x, y, z);
            var up = tall >= 0 ? new Vector3(0, tall, 0) : new Vector3(0, 0, -tall);
            bool hits = PhysicsWorld.CapsuleCast(from, from + up, radius, new Vector3(dx, dy, dz), Infinite, LayerMask.All, out var hit);
            // Compares hits with (distance >= 0), as >= binds more strongly than ==. A distance of
            // 0 is therefore a hit, as when a sphere touches the face and presses on, whereas one
            // that starts sunk into it expects none.
            Assert.True(hits == distance >= 0, place);
            if (!hits) return;
            Assert.Equal(distance, hit.Distance, 1e-4f);
            Assert.True(Vector3.Distance(new Vector3(nx, ny, nz), hit.Normal) < 1e-4f, $"{place}: {hit.Normal}");
            // Clamping leaves a point of the box unchanged; the second test allows for rounding
            // just outside it.
            Assert.True(Vector3.Clamp(hit.Point, -Vector3.One, Vector3.One) == hit.Point || Shapes.Gap(hit.Point, Vector3.One) < 1e-4f, $"{place}: {hit.Point}");
        }
    }

    [Fact]
    public void Sweeps_hit_slopes_spheres_and_capsules_at_the_exact_distance()
    {
        var slope = new GameObject("slope");
        slope.AddComponent<BoxCollider>().Size = new Vector3(10, 1, 10);
        // Lowered so that the tilted top face passes through the origin: the face is 0.5 from the
        // box's center along the normal, which is 0.5 / cos 30 measured vertically.
        slope.Transform.SetPositionAndRotation(new Vector3(0, -0.5f / MathF.Cos(30 * Mathx.DegreesToRadians), 0), Mathx.Euler(0, 0, 30));
        Assert.True(PhysicsWorld.SphereCast(new Vector3(0, 5, 0), 0.5f, -Vector3.UnitY, 10, LayerMask.All, out var hit));
        // When it touches, the sphere's center is 0.5 from the face, or 0.577 vertically, so it
        // has covered 4.423.
        Assert.Equal(5 - (0.5f / MathF.Cos(30 * Mathx.DegreesToRadians)), hit.Distance, 1e-4f);
        Assert.Equal(30, Mathx.Angle(hit.Normal, Vector3.UnitY), 1e-2f);

        EngineObject.DestroyNow(slope);
        var ball = new GameObject("ball").AddComponent<SphereCollider>();
        ball.Radius = 1;
        // The surfaces meet after 5 - 1 - 0.5 = 3.5, so the greatest distance itself still counts,
        // and 3.49 is too short. A distance or direction of zero gives no hit.
        Assert.True(PhysicsWorld.SphereCast(new Vector3(-5, 0, 0), 0.5f, Vector3.UnitX, 3.5f, LayerMask.All, out hit));
        Assert.Equal(3.5f, hit.Distance, 1e-5f);
        Assert.False(PhysicsWorld.SphereCast(new Vector3(-5, 0, 0), 0.5f, Vector3.UnitX, 3.49f, LayerMask.All, out _));
        Assert.False(PhysicsWorld.SphereCast(new Vector3(-5, 0, 0), 0.5f, Vector3.UnitX, 0, LayerMask.All, out _));
        Assert.False(PhysicsWorld.SphereCast(new Vector3(-5, 0, 0), 0.5f, Vector3.Zero, 10, LayerMask.All, out _));

        ball.Enabled = false;
        var post = new GameObject("post").AddComponent<CapsuleCollider>();
        Assert.True(PhysicsWorld.CapsuleCast(new Vector3(-5, 0, 0), new Vector3(-5, 1, 0), 0.5f, Vector3.UnitX, 10, LayerMask.All, out hit));
        Assert.Equal(4, hit.Distance, 1e-4f);
        // Now the axes cross at a right angle, so the contact is a single point in the middle.
        // With the parallel axes above, it could be anywhere along a line.
        Assert.True(PhysicsWorld.CapsuleCast(new Vector3(-5, 0, -1), new Vector3(-5, 0, 1), 0.5f, Vector3.UnitX, 10, LayerMask.All, out hit));
        Assert.Equal(4, hit.Distance, 1e-4f);
        Assert.True(Vector3.Distance(new Vector3(-0.5f, 0, 0), hit.Point) < 1e-3f);
        post.Axis = CapsuleAxis.Z;
        post.Height = 6;
        // At z = 2 the ray meets the post only because it now lies along z and reaches to z = 3.
        Assert.True(PhysicsWorld.Raycast(new Vector3(0, 5, 2), -Vector3.UnitY, 10, LayerMask.All, out hit));
        Assert.Equal(4.5f, hit.Distance, 1e-4f);
    }

    /// <summary>Follows many random sweeps in small steps, with an overlap test at each.</summary>
    [Fact]
    public void Random_sweeps_stop_where_overlap_tests_find_the_first_contact()
    {
        var random = new Random(5);
        Collider[] found = new Collider[4];
        for (int round = 0; round < 400; round++)
        {
            var thing = new GameObject("thing");
            thing.Transform.SetPositionAndRotation(Next(1), Mathx.Euler(Next(180)));
            thing.Transform.LocalScale = new Vector3(0.5f + random.NextSingle());
            // The four shapes and the spheres of every third round combine in all ways within 12
            // rounds.
            AddCollider(thing, round % 4);

            var from = Mathx.NormalizeOrZero(Next(1)) * 6;
            var axis = round % 3 == 0 ? Vector3.Zero : Next(1);
            float radius = 0.1f + random.NextSingle();
            // Aims at a random point near the middle, where the collider is, so that there are
            // hits as well as near misses.
            var way = Mathx.NormalizeOrZero(Next(1.5f) - from);
            bool hits = PhysicsWorld.CapsuleCast(from, from + axis, radius, way, 12, LayerMask.All, out var hit);
            // After a miss, the whole way of 12 must be free.
            float end = hits ? hit.Distance : 12;
            for (float at = 0; at < end; at += 0.02f)
                Assert.False(Overlaps(at, radius - 0.002f), $"Round {round} went through something at {at} of {end}.");
            // A slightly smaller capsule must be free all the way, and a slightly larger one must
            // overlap at the end. The 0.002 either way absorbs rounding, yet still reveals a sweep
            // that stops too early or too late.
            if (hits) Assert.True(Overlaps(end, radius + 0.002f), $"Round {round} stopped in the open at {end}.");
            // The point of contact lies on the capsule's surface, so its distance from the axis is
            // the radius.
            if (hits) Assert.Equal(radius, Shapes.Distance(from + (way * end), axis, hit.Point), 2e-3f);
            // Removed at once, so that the next round meets only its own collider.
            EngineObject.DestroyNow(thing);

            bool Overlaps(float at, float size) =>
                PhysicsWorld.OverlapCapsule(from + (way * at), from + axis + (way * at), size, LayerMask.All, found) > 0;
        }

        // Each coordinate lies between -reach and reach.
        Vector3 Next(float reach) => new Vector3(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * 2 * reach;
    }

    /// <summary>Compares queries with a test of every single collider, while colliders are enabled, disabled and moved.</summary>
    [Fact]
    public void Queries_match_a_brute_force_search_while_colliders_change()
    {
        var random = new Random(7);
        var balls = Enumerable.Range(0, 60).Select(_ => new GameObject("ball").AddComponent<SphereCollider>()).ToArray();
        var found = new Collider[balls.Length];
        var hits = new CastHit[balls.Length];
        for (int round = 0; round < 2000; round++)
        {
            // In every second phase, nearly all colliders are disabled.
            for (int i = random.Next(4); i >= 0; i--)
            {
                var ball = balls[random.Next(balls.Length)];
                // A phase lasts 200 rounds: in even ones a chosen ball is enabled with a chance of
                // 90 percent, in odd ones of 3. The search structure thus fills and empties
                // repeatedly.
                ball.Enabled = random.Next(100) < (round / 200 % 2 == 0 ? 90 : 3);
                // Disabled balls move too, so one that is enabled later must be found at its new
                // place.
                ball.Transform.Position = Next(10);
            }

            var center = Next(10);
            var there = balls.Where(ball => ball.Enabled).ToArray();
            int count = PhysicsWorld.OverlapSphere(center, 3, LayerMask.All, found);
            // Compared as sets, so the order doesn't matter. Entries from count on are left over
            // from earlier rounds and must be ignored.
            Assert.Equal(there.Where(ball => Vector3.Distance(center, ball.Transform.Position) < 3 + ball.Radius).ToHashSet<Collider>(), found.Take(count).ToHashSet());

            var way = Mathx.NormalizeOrZero(Next(1));
            // Starts 50 before the center and ends 50 behind it. Two points in this space are at
            // most about 35 apart, so no ball is out of reach.
            count = PhysicsWorld.RaycastAll(center - (way * 50), way, 100, LayerMask.All, hits);
            // With a direction of length 1, the length of the cross product is the ball's distance
            // from the ray's line.
            Assert.Equal(there.Where(ball => Vector3.Cross(ball.Transform.Position - center, way).Length() < ball.Radius).ToHashSet<Collider>(), hits.Take(count).Select(hit => hit.Collider).ToHashSet());
        }

        Vector3 Next(float reach) => new Vector3(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f) * 2 * reach;
    }

    [Fact]
    public void Raycasts_respect_layers_triggers_buffer_size_and_moved_parents()
    {
        var near = Ball("near", 2, 10);
        var far = Ball("far", 4, 10);
        var trigger = Ball("trigger", 1, 10);
        trigger.IsTrigger = true;
        Ball("other layer", 0, 3);
        var hits = new CastHit[2];
        Assert.Equal(2, PhysicsWorld.RaycastAll(new Vector3(-5, 0, 0), Vector3.UnitX, Infinite, LayerMask.Of(10), hits));
        Assert.Equal([near, far], hits.Select(hit => hit.Collider));
        Assert.Equal(2, PhysicsWorld.RaycastAll(new Vector3(-5, 0, 0), Vector3.UnitX, Infinite, LayerMask.Of(10), hits, withTriggers: true));
        // Three balls qualify, but the buffer holds two: the nearest are kept, in order of
        // distance, and the far one is dropped.
        Assert.Equal([trigger, near], hits.Select(hit => hit.Collider));

        var parent = new GameObject("parent");
        near.Transform.SetParent(parent.Transform);
        // Only the parent is moved, yet the ball below it must leave the ray's path for the query
        // as well.
        parent.Transform.Position = new Vector3(0, 5, 0);
        Assert.True(PhysicsWorld.Raycast(new Vector3(-5, 0, 0), Vector3.UnitX, Infinite, LayerMask.Of(10), out var hit));
        Assert.Same(far, hit.Collider);
        parent.Transform.Position = Vector3.Zero;
        near.GameObject.SetActive(false);
        far.GameObject.Layer = 11;
        // One ball is inactive, one is on another layer and the third is a trigger, which a ray
        // ignores unless asked.
        Assert.False(PhysicsWorld.Raycast(new Vector3(-5, 0, 0), Vector3.UnitX, Infinite, LayerMask.Of(10), out _));

        static SphereCollider Ball(string name, float x, int layer)
        {
            var ball = new GameObject(name) { Layer = layer };
            ball.Transform.Position = new Vector3(x, 0, 0);
            return ball.AddComponent<SphereCollider>();
        }
    }

    [Fact]
    public void A_raycast_returns_the_texture_coordinates_of_a_deserialized_collision_mesh()
    {
        // Written and read back, so that the texture coordinates have to survive storage. They are
        // the local x and z divided by 2.
        var stored = new DataWriter();
        new CollisionMesh(
            [Vector3.Zero, new Vector3(0, 0, 2), new Vector3(2, 0, 2), new Vector3(2, 0, 0)],
            [0, 1, 2, 0, 2, 3],
            [Vector2.Zero, Vector2.UnitY, Vector2.One, Vector2.UnitX]).Write(stored);
        var floor = new GameObject("floor").AddComponent<MeshCollider>();
        floor.Transform.LocalScale = new Vector3(2, 1, 4);
        floor.Mesh = CollisionMesh.Read(new DataReader(stored.Written));
        // The scale makes the local point (0.5, 1.5), and half of that is (0.25, 0.75).
        Assert.True(PhysicsWorld.Raycast(new Vector3(1, 1, 6), -Vector3.UnitY, 5, LayerMask.All, out var hit));
        Assert.True(Vector2.Distance(new Vector2(0.25f, 0.75f), hit.TextureCoordinate) < 1e-5f, $"{hit.TextureCoordinate}");
        // From below, the ray meets only the back of the faces, which isn't solid.
        Assert.False(PhysicsWorld.Raycast(new Vector3(1, -1, 6), Vector3.UnitY, 5, LayerMask.All, out _));
    }

    /// <summary>A face is solid only from its front, and so are its edges, in any orientation.</summary>
    [Fact]
    public void Sphere_casts_hit_the_edge_of_a_mesh_from_the_front_but_not_from_behind()
    {
        var floor = new GameObject("floor").AddComponent<MeshCollider>();
        floor.Mesh = Shapes.Ground(1, 1, 2, (_, _) => 0);
        for (int turn = 0; turn < 50; turn++)
        {
            // The sweep turns with the floor, so the results must be the same in all 50
            // orientations.
            floor.Transform.Rotation = Mathx.Euler(turn * 7, turn * 13, turn * 29);
            Assert.True(Meets(0.1f), $"Turn {turn}, from the front.");
            Assert.False(Meets(-0.1f), $"Turn {turn}, from behind.");
        }

        // The sphere reaches the edge after about 1.5 and sinks 0.075 on the way. Starting at 0.1,
        // its center is then still 0.025 in front of the face; starting at -0.1, it is behind it
        // throughout.
        bool Meets(float height) => PhysicsWorld.SphereCast(
            floor.Transform.TransformPoint(new Vector3(-2, height, 1)), 0.5f, floor.Transform.TransformDirection(new Vector3(1, -0.05f, 0)), 4, LayerMask.All, out _);
    }

    [Fact]
    public void Rays_never_pass_between_two_triangles()
    {
        var ground = new GameObject("ground").AddComponent<MeshCollider>();
        ground.Mesh = Shapes.Ground(30, 30, 1.3f, (x, z) => MathF.Sin(x * 3) + MathF.Cos(z * 5));
        // Far from the origin and turned, so that coordinates are rounded and rays don't fall
        // exactly on the edges.
        ground.Transform.SetPositionAndRotation(new Vector3(700.3f, 20, -900.7f), Mathx.Euler(0, 30, 0));
        for (int i = 0; i < 5000; i++)
        {
            // Vertices, then points on edges of all three directions.
            float along = i / 1000 * 0.23f;
            // The division of i by 1000 is one of integers: along is 0 for the first 1000 rays,
            // then 0.23, up to 0.92 of a side for the last.
            var side = (i % 3) switch { 0 => new Vector3(along, 0, 0), 1 => new Vector3(0, 0, along), _ => new Vector3(along, 0, -along) };
            // Rows and columns run from 1 to 28, so that a point moved along any of the edges
            // still lies above the ground.
            var place = ground.Transform.TransformPoint((new Vector3(1 + (i % 28), 0, 1 + (i / 28 % 28)) * 1.3f) + (side * 1.3f));
            Assert.True(PhysicsWorld.Raycast(place with { Y = 100 }, -Vector3.UnitY, 200, LayerMask.All, out _), $"{i}: nothing below {place}.");
        }
    }

    /// <summary>A character slightly inside the ground moves on over the edges of its triangles, but not into a slope ahead.</summary>
    [Fact]
    public void Sweeps_that_start_inside_the_ground_ignore_edges_between_its_triangles()
    {
        var ground = new GameObject("ground").AddComponent<MeshCollider>();
        ground.Mesh = Shapes.Ground(40, 40, 0.5f, (x, z) => x > 15 ? 5 : 0.9f * MathF.Max(0, x - 5));
        var direction = Vector3.UnitX;
        // The center is 0.75 above the slope vertically but only 0.75 / √1.81 = 0.56 from its
        // surface, so the sphere of 0.6 is sunk in by 0.04. The steps of 0.13 let it start at
        // different places within the triangles.
        for (float x = 6; x < 12; x += 0.13f)
            Assert.False(PhysicsWorld.SphereCast(new Vector3(x, (0.9f * (x - 5)) + 0.75f, 10.1f), 0.6f, direction, 0.3f, LayerMask.All, out _), $"stuck at {x}");

        // Also sunk in, by 0.05, but into the flat part. The slope that begins at x = 5 must still
        // stop it, after about 1.7.
        Assert.True(PhysicsWorld.SphereCast(new Vector3(3, 0.55f, 10), 0.6f, direction, 10, LayerMask.All, out var hit));
        Assert.InRange(hit.Distance, 1, 3);
    }

    private static void AddCollider(GameObject thing, int kind)
    {
        // The sphere is off its object's center and the other shapes aren't the same in all
        // directions, so a rotation that was ignored would show.
        if (kind == 0) thing.AddComponent<SphereCollider>().Center = new Vector3(0.2f, 0, 0);
        if (kind == 1) thing.AddComponent<CapsuleCollider>().Height = 3;
        if (kind == 2) thing.AddComponent<BoxCollider>().Size = new Vector3(1, 2, 0.5f);
        if (kind == 3) thing.AddComponent<MeshCollider>().Mesh = Shapes.Cube(1.5f);
    }
}
