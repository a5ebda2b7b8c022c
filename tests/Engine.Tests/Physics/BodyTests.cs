/*
 * Runs rigid bodies, triggers and the character controller in the real physics world and compares
 * where things end up with values worked out by hand. Body builds an object with a collider and a
 * rigid body, and Run turns a time in seconds into frames with one physics step each. Most ranges
 * are wider than rounding needs, to leave room for the solver. Dispose destroys the objects after
 * each test, but the layer table is global, so the test that changes it also resets it.
 */
using Engine.Physics;

namespace Engine.Tests.Physics;

public sealed class BodyTests : IDisposable
{
    public void Dispose() => Scenes.DestroyAll();

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(false, true)]
    public void Stacked_bodies_rest_until_the_ground_is_destroyed_or_becomes_a_trigger(bool onMesh, bool becomesTrigger)
    {
        var ground = new GameObject("ground");
        ground.Transform.Position = new Vector3(-10, 1, -10);
        // Both kinds of ground are a surface at y = 1: the mesh has a height of 0 throughout, and
        // so has the box.
        if (onMesh) ground.AddComponent<MeshCollider>().Mesh = Shapes.Ground(20, 20, 1.1f, (_, _) => 0);
        else ground.AddComponent<BoxCollider>().Size = new Vector3(100, 0, 100);

        var crates = new RigidBody[4];
        for (int i = 0; i < crates.Length; i++)
        {
            crates[i] = Body<BoxCollider>("crate", new Vector3(0.02f * i, 2 + (1.5f * i), 0));
            // Puts the crate's position at the middle of its underside, so that crate number i
            // should come to rest at y = 1 + i. They start with gaps between them and slightly out
            // of line.
            crates[i].GetComponent<BoxCollider>()!.Center = new Vector3(0, 0.5f, 0);
        }

        Run(6);
        for (int i = 0; i < crates.Length; i++)
        {
            Assert.Equal(1 + i, crates[i].Transform.Position.Y, 0.05f);
            Assert.True(crates[i].Transform.Up.Y > 0.999f);
            Assert.True(crates[i].IsAsleep);
        }

        // Without ground they fall again, though all were asleep.
        if (becomesTrigger) ground.GetComponent<Collider>()!.IsTrigger = true;
        else EngineObject.DestroyNow(ground);
        Run(0.5f);
        // Half a second of free fall covers more than 1, as the next test measures, so a crate
        // that had stayed asleep at y = 1 would be noticed.
        Assert.True(crates[0].Transform.Position.Y < 0.5f);
    }

    [Fact]
    public void Bodies_respect_velocity_gravity_locked_axes_and_layers()
    {
        var ball = Body<SphereCollider>("ball", new Vector3(0, 10, 0));
        ball.LockedAxes = LockedAxes.MoveX | LockedAxes.Turn;
        // The part along x must be dropped, while z keeps its speed: 2 for half a second gives at
        // most 1.
        ball.AddVelocity(new Vector3(3, 0, 2));
        Run(0.5f);
        Assert.Equal(0, ball.Transform.Position.X, 1e-4f);
        Assert.InRange(ball.Transform.Position.Z, 0.9f, 1);
        Assert.InRange(ball.Transform.Position.Y, 8.6f, 8.95f);

        ball.UseGravity = false;
        ball.Velocity = Vector3.Zero;
        // The body has to take over a position set from outside and, without speed or gravity,
        // stay there.
        ball.Transform.Position = new Vector3(5, 5, 5);
        Run(0.2f);
        Assert.True(Vector3.Distance(new Vector3(5, 5, 5), ball.Transform.Position) < 1e-3f);

        ball.UseGravity = true;
        ball.GameObject.Layer = 7;
        // The ball is above the floor and would land on it if the two layers still met.
        PhysicsWorld.Layers[7, 0] = false;
        new GameObject("floor").AddComponent<BoxCollider>().Size = new Vector3(50, 1, 50);
        Run(2);
        // Reset before the assertion, because a failure would otherwise leave the layers changed
        // for other tests.
        PhysicsWorld.Layers.Reset();
        Assert.True(ball.Transform.Position.Y < -5);
    }

    [Fact]
    public void Bodies_with_a_scale_of_0_do_not_interrupt_the_physics_step()
    {
        foreach (var shape in (Type[])[typeof(BoxCollider), typeof(SphereCollider), typeof(CapsuleCollider)])
        {
            var flat = new GameObject(shape.Name);
            flat.Transform.LocalScale = Vector3.Zero;
            flat.AddComponent(shape);
            flat.AddComponent<RigidBody>();
        }

        // Called directly, so that an exception from the step fails the test, which has no
        // assertion of its own.
        Dynamics.Step(0.02f);
    }

    [Fact]
    public void Rotating_a_body_does_not_change_its_local_center_of_mass()
    {
        var lever = Body<BoxCollider>("lever", Vector3.Zero);
        lever.GetComponent<BoxCollider>()!.Size = new Vector3(8, 0.5f, 0.5f);
        // A second box at one end moves the center of mass away from the object's origin. Only
        // then would a center computed in the wrong space show after the turn.
        var weight = lever.GameObject.AddComponent<BoxCollider>();
        weight.Center = new Vector3(4, 0, 0);
        Run(0.02f);
        var center = Center();
        lever.Transform.Rotation = Mathx.Euler(0, 45, 45);
        lever.Mass = 2;
        Run(0.02f);
        Assert.True(Vector3.Distance(center, Center()) < 0.01f, $"{center} {Center()}");

        // Converted to local space, so that falling and turning cancel out and only a shift within
        // the body remains. Needs a step beforehand, which the callers run.
        Vector3 Center() => lever.Transform.InverseTransformPoint(lever.Solver!.Position.ToVector());
    }

    [Fact]
    public void A_velocity_set_on_a_disabled_body_applies_when_it_is_enabled()
    {
        var ball = Body<SphereCollider>("ball", Vector3.Zero);
        ball.GameObject.SetActive(false);
        // Has to be kept while the body is inactive: 4 for half a second gives about 2 along x,
        // where gravity has no effect.
        ball.Velocity = new Vector3(4, 0, 0);
        ball.GameObject.SetActive(true);
        Run(0.5f);
        Assert.InRange(ball.Transform.Position.X, 1.8f, 2.1f);
    }

    [Fact]
    public void A_collider_belongs_to_the_body_of_its_current_parent()
    {
        var (first, second) = (Body<SphereCollider>("first", Vector3.Zero), Body<SphereCollider>("second", new Vector3(5, 0, 0)));
        var part = new GameObject("part").AddComponent<BoxCollider>();
        foreach (var body in new[] { first, second, null })
        {
            // OrNull is needed because ?. tests only the reference. The last round takes the part
            // out of the tree, and it must then belong to no body.
            part.Transform.SetParent(body.OrNull()?.Transform);
            Run(0.02f);
            Assert.Same(body, part.Body);
        }
    }

    [Fact]
    public void A_moving_body_that_becomes_kinematic_stops_and_pushes_nothing()
    {
        var (ball, ahead) = (Body<SphereCollider>("ball", Vector3.Zero), Body<SphereCollider>("ahead", new Vector3(3, 0, 0)));
        ball.UseGravity = ahead.UseGravity = false;
        ball.Velocity = new Vector3(4, 0, 0);
        Run(0.1f);
        ball.IsKinematic = true;
        Run(1);
        // At a speed of 4, the ball covers 0.4 in the first 0.1 seconds. Had it moved on, it would
        // have reached the other ball at x = 3 within the following second.
        Assert.InRange(ball.Transform.Position.X, 0.3f, 0.5f);
        Assert.Equal(3, ahead.Transform.Position.X, 1e-3f);
    }

    [Fact]
    public void A_body_without_gravity_does_not_fall_with_its_parent()
    {
        var (first, second) = (Body<SphereCollider>("first", Vector3.Zero), Body<SphereCollider>("second", new Vector3(5, 0, 0)));
        first.Transform.SetParent(second.Transform);
        // The parent falls more than 1 in this time and would take the child's transform along if
        // the body didn't hold its own place in the world.
        first.UseGravity = false;
        float height = first.Transform.Position.Y;
        first.Velocity = Vector3.Zero;
        Run(0.5f);
        Assert.Equal(height, first.Transform.Position.Y, 1e-3f);
    }

    [Fact]
    public void Triggers_report_enter_stay_and_exit_but_no_exit_for_a_deactivated_object()
    {
        var zone = new GameObject("zone");
        var volume = zone.AddComponent<SphereCollider>();
        volume.IsTrigger = true;
        volume.Radius = 2;
        var log = zone.AddComponent<Listener>().Calls;
        // The zone has a body, but a disabled one, and the trigger must report all the same.
        zone.AddComponent<RigidBody>().Enabled = false;
        var visitor = new GameObject("visitor");
        visitor.Transform.Position = new Vector3(10, 0, 0);
        visitor.AddComponent<CapsuleCollider>();
        Run(0.04f);
        Assert.Empty(log);

        visitor.Transform.Position = Vector3.Zero;
        Run(0.04f);
        // Two steps: the first reports the entry, the second the stay.
        Assert.Equal(["enter visitor", "stay visitor"], log);
        visitor.Transform.Position = new Vector3(10, 0, 0);
        Run(0.02f);
        Assert.Equal("exit visitor", log[^1]);

        // Brings the visitor back inside, since only then could its deactivation cause an exit.
        visitor.Transform.Position = Vector3.Zero;
        Run(0.02f);
        log.Clear();
        visitor.SetActive(false);
        Run(0.04f);
        Assert.Empty(log);
    }

    [Fact]
    public void A_character_controller_slides_along_walls_and_climbs_steps_and_slopes()
    {
        Box("floor", new Vector3(0, -0.5f, 0), new Vector3(40, 1, 40));
        Box("wall", new Vector3(5, 2, 0), new Vector3(1, 4, 40));
        Box("step", new Vector3(-3, 0, 0), new Vector3(2, 0.5f, 40));
        var figure = new GameObject("figure").AddComponent<CharacterController>();
        figure.Transform.Position = new Vector3(0, 0.02f, 0);

        // The 100 moves would lead to x = 10, but the wall's face is at 4.5 and stops the figure's
        // center just before 4. Along z it covers the full 5, so the wall takes away only the part
        // directed into it.
        for (int i = 0; i < 100; i++) figure.Move(new Vector3(0.1f, -0.05f, 0.05f));
        Assert.InRange(figure.Transform.Position.X, 3.95f, 4);
        Assert.InRange(figure.Transform.Position.Z, 4.5f, 5.01f);
        Assert.InRange(figure.Transform.Position.Y, 0, 0.02f);
        Assert.True(figure.IsGrounded);

        // Back from x = 4 by 7 to about -3, the middle of the step, whose top is at 0.25. The next
        // 100 moves lead down the other side to the floor.
        for (int i = 0; i < 70; i++) figure.Move(new Vector3(-0.1f, -0.05f, 0));
        Assert.InRange(figure.Transform.Position.Y, 0.25f, 0.27f);
        for (int i = 0; i < 100; i++) figure.Move(new Vector3(-0.1f, -0.05f, 0));
        Assert.InRange(figure.Transform.Position.Y, 0, 0.02f);

        // Moved parallel to a slope, it isn't deflected.
        Box("hill", new Vector3(-15, 0, 0), new Vector3(10, 0.2f, 40)).Transform.Rotation = Mathx.Euler(0, 0, -30);
        PhysicsWorld.Raycast(new Vector3(-16, 5, 0), -Vector3.UnitY, 10, LayerMask.All, out var hill);
        figure.Transform.Position = hill.Point + new Vector3(0, 0.1f, 0);
        // Lies in the slope's surface and leads down it, since the normal leans towards +x. Move
        // returns the distance really covered, which must equal the one asked for.
        var way = Vector3.Cross(hill.Normal, Vector3.UnitZ) * 0.1f;
        for (int i = 0; i < 10; i++) Assert.True(Vector3.Distance(way, figure.Move(way)) < 1e-5f);

        // Moved horizontally against the slope, it climbs.
        float foot = figure.Transform.Position.Y;
        // Along a slope of 30 degrees, 0.1 sideways becomes 0.1 · cos 30 · sin 30 = 0.043 upwards,
        // about 0.87 in 20 moves. The downward part of the move must not reduce this.
        for (int i = 0; i < 20; i++) figure.Move(new Vector3(-0.1f, -0.05f, 0));
        Assert.InRange(figure.Transform.Position.Y - foot, 0.8f, 0.9f);
        Assert.True(figure.IsGrounded);

        static GameObject Box(string name, Vector3 position, Vector3 size)
        {
            var box = new GameObject(name);
            box.Transform.Position = position;
            box.AddComponent<BoxCollider>().Size = size;
            return box;
        }
    }

    [Fact]
    public void Circles_and_concave_polygons_contain_only_points_inside_their_outline()
    {
        var disc = new FlatCircle(new Vector2(1, 1), 2);
        Assert.True(disc.Contains(new Vector2(2.9f, 1)));
        // Inside the square around the circle, but about 2.15 from its center, more than the
        // radius of 2.
        Assert.False(disc.Contains(new Vector2(2.9f, 2)));
        var area = new FlatPolygon([new(0, 0), new(4, 0), new(4, 4), new(2, 1), new(0, 4)]);
        Assert.True(area.Contains(new Vector2(0.5f, 2)));
        Assert.True(area.Contains(new Vector2(3.5f, 2)));
        // At y = 2, the notch that reaches down to (2, 1) is open from x = 1.33 to 2.67, so this
        // point is outside while those on either side are inside.
        Assert.False(area.Contains(new Vector2(2, 2)));
        Assert.False(area.Contains(new Vector2(5, 2)));
    }

    internal static void Run(float seconds)
    {
        // Each frame is slightly longer than a step, so that rounding never leaves one without its
        // step. The excess adds up to only 0.00003 in 300 frames. The count is rounded because the
        // division may come out just below a whole number.
        for (int i = 0; i < MathF.Round(seconds / 0.02f); i++) GameLoop.RunFrame(0.0200001);
    }

    private static RigidBody Body<T>(string name, Vector3 position) where T : Collider
    {
        var thing = new GameObject(name);
        // Placed before the collider and the body are added, so that they start here.
        thing.Transform.Position = position;
        thing.AddComponent<T>();
        return thing.AddComponent<RigidBody>();
    }

    private sealed class Listener : TriggerListener
    {
        public readonly List<string> Calls = [];

        protected internal override void OnTriggerEnter(Collider other) => Calls.Add($"enter {other.Name}");
        protected internal override void OnTriggerStay(Collider other) => Calls.Add($"stay {other.Name}");
        protected internal override void OnTriggerExit(Collider other) => Calls.Add($"exit {other.Name}");
    }
}
