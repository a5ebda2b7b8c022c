/*
 * Steps a particle system by hand and checks how many particles it holds and where they are, then
 * checks particles, trails and lines in rendered images. The constructor reduces the emitter to a
 * single point with fixed speed, size and life, so that the expected numbers can be worked out on
 * paper. Simulation tests advance time with Run; rendering tests add an orthographic camera and
 * read pixels from DrawFrame, where one unit is 32 pixels. xUnit creates a new instance for each
 * test, so no test sees the particles of another.
 */
using Engine.Graphics;
using Engine.Rendering;
using Engine.Rendering.Particles;
using Engine.Tests.Graphics;

namespace Engine.Tests.Rendering;

public sealed class ParticleTests : GraphicsTest
{
    /// <summary>
    /// A field initialiser runs before the base constructor, so creating this object must not
    /// depend on anything that the constructor of GraphicsTest sets up.
    /// </summary>
    private readonly ParticleSystem system = new GameObject("Dust").AddComponent<ParticleSystem>();

    public ParticleTests()
    {
        // Without radius and angle, particles start at the emitter and fly straight up its y axis.
        // Without a rate, only what a test asks for is emitted.
        system.Shape.Radius = 0;
        system.Shape.Angle = 0;
        system.Rate = 0;
        system.Life = new Vector2(1);
        system.StartSpeed = new Vector2(2);
        system.StartSize = new Vector2(1);
    }

    [Fact]
    public void Particles_are_emitted_move_and_expire()
    {
        system.Rate = 10;
        system.Bursts = [new(0, 5)];
        system.Duration = 0.5f;
        system.Loops = false;
        system.Play();
        Run(1);
        // The burst gives 5, and one frame of 0.1 s at a rate of 10 gives 1.
        Assert.Equal(6, system.Count);
        Run(6);
        // Emission ends after 0.5 s with 5 + 5 = 10. At 0.7 s the system still counts as playing
        // because particles are alive.
        Assert.Equal((10, true), (system.Count, system.IsPlaying));
        // The burst particle is born in the first frame and moves in the six after it: 2 * 0.6 s =
        // 1.2.
        Assert.Equal(new Vector3(0, 1.2f, 0), system.Particles[0].Position, (a, b) => Vector3.Distance(a, b) < 1e-3f);
        system.Particles[0].Left = 0;
        Run(1);
        Assert.Equal(9, system.Count);
        // The last particle is born by 0.5 s and lives for 1 s, so at 1.7 s none is left and
        // playing ends.
        Run(9);
        Assert.Equal((0, false), (system.Count, system.IsPlaying));
    }

    [Fact]
    public void Bursts_repeat_in_every_loop()
    {
        system.Bursts = [new(0, 5), new(0.2f, 1)];
        system.Duration = 0.25f;
        system.Life = new Vector2(10);
        system.Play();
        Run(9);
        // In 0.9 s, loops begin at 0, 0.25, 0.5 and 0.75 s, which gives four bursts of 5. The
        // single particle comes at 0.2, 0.45 and 0.7 s; the next, at 0.95 s, is not reached.
        Assert.Equal((4 * 5) + 3, system.Count);
    }

    [Fact]
    public void With_KeepsState_a_particle_system_keeps_its_particles_when_it_is_disabled_and_enabled_again()
    {
        system.Stop(clears: true);
        (system.KeepsState, system.Rate, system.Life) = (true, 10, new Vector2(10));
        // Each round adds 10 * 0.5 s = 5 particles, so the second reaches 10 only if those of the
        // first survive the switch.
        foreach (int count in (ReadOnlySpan<int>)[5, 10])
        {
            system.GameObject.SetActive(false);
            system.GameObject.SetActive(true);
            Run(5);
            Assert.Equal(count, system.Count);
        }
    }

    [Fact]
    public void Without_KeepsState_a_particle_system_stops_when_it_is_disabled_but_can_be_started_before_it_is_enabled()
    {
        (system.PlaysOnEnable, system.Rate) = (false, 10);
        system.Play();
        // This cancels the Play above, and with PlaysOnEnable off nothing starts the system again.
        system.GameObject.SetActive(false);
        system.GameObject.SetActive(true);
        Run(5);
        Assert.Equal(0, system.Count);

        system.GameObject.SetActive(false);
        // A Play call on an inactive object takes effect when the object is enabled.
        system.Play();
        system.GameObject.SetActive(true);
        Run(5);
        Assert.Equal(5, system.Count);
    }

    [Fact]
    public void Emitted_particles_move_with_their_object_only_if_IsCarried_is_set()
    {
        foreach (bool isCarried in (ReadOnlySpan<bool>)[false, true])
        {
            system.Clear();
            system.IsCarried = isCarried;
            system.Transform.Position = new Vector3(0, 5, 0);
            system.Emit(1);
            // The particle exists before the object moves and flies along y only, so its x tells
            // whether it was carried along.
            system.Transform.Position = new Vector3(9, 5, 0);
            Run(1);
            Assert.Equal(isCarried ? 9 : 0, system.Bounds.Center.X);
        }
    }

    /// <summary>The object's scale multiplies the speed and the bounds. Particles are simulated in local space if IsCarried is set.</summary>
    [Fact]
    public void Particles_of_a_scaled_object_have_the_same_speed_and_bounds_in_local_and_world_space()
    {
        system.Transform.LocalScale = new Vector3(3);
        foreach (bool isCarried in (ReadOnlySpan<bool>)[false, true])
        {
            system.Clear();
            system.IsCarried = isCarried;
            system.Emit(1);
            Run(1);
            // Speed 2 * scale 3 * 0.1 s = 0.6.
            Assert.Equal(0.6f, system.Bounds.Center.Y, 1e-3f);
            // Size 1 * scale 3 = 3, and the bounds are twice as wide as that.
            Assert.Equal(6, system.Bounds.Size.X, 1e-3f);
        }
    }

    [Fact]
    public void Particles_are_emitted_from_a_skinned_mesh_in_its_current_pose()
    {
        var figure = new GameObject("Figure").AddComponent<SkinnedMeshRenderer>();
        var bone = new GameObject("Bone").Transform;
        var mesh = new Mesh { Vertices = BuiltInMeshes.Quad.Vertices };
        mesh.SetTriangles([0, 1, 2]);
        mesh.BoneWeights = [.. Enumerable.Repeat(new BoneWeight(Vector4.UnitX, 0), 4)];
        mesh.BindPoses = [Matrix4x4.Identity];
        (figure.Mesh, figure.Bones) = (mesh, [bone]);
        system.Shape.Source = ParticleSource.Skin;
        system.Emit(3);
        // The source is a skin but none is set yet, so Emit adds nothing.
        Assert.Equal(0, system.Count);
        system.Shape.Skin = figure;
        // No frame runs between this move and Emit, so the pose has to be read at the time of
        // emission.
        bone.Position = new Vector3(0, 0, 50);
        system.Emit(3);
        Assert.All(system.Particles.ToArray(), static particle => Assert.Equal(50, particle.Position.Z, 1e-3f));
    }

    [Fact]
    public void Particles_and_trails_face_the_camera_and_a_trail_has_a_gap_where_it_was_paused()
    {
        RenderSettings.Current = new RenderSettings();
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(-10, 0, 0);
        camera.Transform.LookAt(Vector3.Zero);
        (camera.IsOrthographic, camera.OrthographicSize, camera.Clear, camera.Background) = (true, 1, CameraClear.SolidColor, Color.Black);
        system.SharedMaterial = FlatMaterial(Color.Red);
        system.StartSpeed = default;
        system.Emit(1);
        // The particle is one unit wide and covers columns 16 to 48, so column 4 stays black.
        Assert.True(DrawFrame().GetPixel(32, 32).R > 0.5f && DrawFrame().GetPixel(4, 32).R < 0.1f);

        system.Clear();
        var trail = new GameObject("Comet").AddComponent<TrailRenderer>();
        (trail.SharedMaterial, trail.EndWidth) = (FlatMaterial(Color.Green), 0.2f);
        for (float at = -0.5f; at <= 0.5f; at += 0.1f)
        {
            trail.Transform.Position = new Vector3(0, 0, at);
            GameLoop.RunFrame(0.01);
        }

        var picture = DrawFrame();
        Assert.True(picture.GetPixel(32, 32).G > 0.5f && picture.GetPixel(32, 40).G < 0.1f);
        trail.Clear();
        Assert.True(DrawFrame().GetPixel(32, 32).G < 0.1f);

        // A trail that pauses between two strokes shows two separate streaks.
        foreach (float at in (float[])[-0.8f, -0.6f, -0.4f, 0.4f, 0.6f, 0.8f])
        {
            trail.Transform.Position = new Vector3(0, 0, at);
            trail.IsGrowing = true;
            GameLoop.RunFrame(0.01);
            // Growth stops only in the second frame at -0.4, the end of the first stroke, and
            // resumes after the jump to 0.4. Without this pause a strip would join the two strokes
            // across column 32.
            trail.IsGrowing = at != -0.4f;
            GameLoop.RunFrame(0.01);
        }

        picture = DrawFrame();
        Assert.Equal([true, false, true], new[] { 14, 32, 50 }.Select(column => picture.GetPixel(column, 32).G > 0.5f));
        Assert.Empty(Errors);
    }

    /// <summary>Lines of equal material share a draw call if they are in world space.</summary>
    [Fact]
    public void Batched_lines_in_world_and_local_space_are_drawn_at_their_own_positions()
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 0, -10);
        (camera.IsOrthographic, camera.OrthographicSize, camera.Clear, camera.Background) = (true, 1, CameraClear.SolidColor, Color.Black);
        var green = FlatMaterial(Color.Green);
        for (int i = 0; i < 3; i++)
        {
            var line = new GameObject("Line").AddComponent<LineRenderer>();
            (line.SharedMaterial, line.StartWidth, line.EndWidth, line.IsInWorld) = (green, 0.2f, 0.2f, i != 1);
            (line.Transform.Position, line.Transform.EulerAngles) = (new Vector3(0, 3, 0), new Vector3(90, 0, 0));
            // The object's rotation turns 3 units along local z into 3 units down, which cancels
            // its height of 3. The local line therefore lies at y = 0, between the world lines at
            // -0.5 and 0.5.
            var middle = line.IsInWorld ? new Vector3(0, (i - 1) * 0.5f, 0) : new Vector3(0, 0, 3);
            line.SetPoints([middle - new Vector3(0.8f, 0, 0), middle + new Vector3(0.8f, 0, 0)]);
        }

        var picture = DrawFrame();
        // Half a unit is 16 pixels, so the lines are at rows 16, 32 and 48, and rows 24 and 40 are
        // gaps.
        Assert.Equal([true, false, true, false, true], new[] { 16, 24, 32, 40, 48 }.Select(row => picture.GetPixel(32, row).G > 0.5f));
        Assert.Empty(Errors);
    }

    private static void Run(int frames)
    {
        for (; frames > 0; frames--) GameLoop.RunFrame(0.1);
    }
}
