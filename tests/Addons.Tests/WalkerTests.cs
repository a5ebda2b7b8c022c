/*
 * Walks a character through a yard built of boxes and checks where it gets to, led by stops on a
 * navigation surface or by held keys. The constructor makes the ground, with its top at height 0
 * and its edges 10 units from the centre, and puts the walker at z = -6. Tests add obstacles, then
 * run frames of 1/60 s; a key stays down until Hold releases it.
 */
using Addons.Walking;
using Engine.Input;
using Engine.Navigation;
using Engine.Physics;

namespace Addons.Tests;

/// <summary>A yard of 20 by 20 with a drop all around it.</summary>
public sealed class WalkerTests : IDisposable
{
    private readonly Walker walker;

    public WalkerTests()
    {
        Add(new Vector3(0, -5, 0), new Vector3(20, 10, 20));
        var figure = new GameObject("Walker");
        figure.Transform.Position = new Vector3(0, 0.02f, -6);
        var body = figure.AddComponent<CharacterController>();
        (body.Center, body.Radius, body.Height) = (new Vector3(0, 0.9f, 0), 0.3f, 1.8f);
        figure.AddComponent<NavigationAgent>();
        walker = figure.AddComponent<Walker>();
    }

    public void Dispose()
    {
        // Keys are fed in through static calls, so one left down could carry over into the next
        // test.
        Hold(Key.W, false);
        Hold(Key.D, false);
        Scenes.DestroyAll();
    }

    [Fact]
    public void It_finds_its_way_round_a_wall()
    {
        // The wall spans x from -5 to 9, so the way round its left end is shorter. It must stand
        // before Build, or the surface would not take it into account.
        Add(new Vector3(2, 1, 0), new Vector3(14, 2, 0.4f));
        new GameObject("Ways").AddComponent<NavigationSurface>().Build();
        var stop = new GameObject("Stop").Transform;
        stop.Position = new Vector3(0, 0, 6);
        walker.Stops = [stop];
        walker.Pace = 3;
        float left = 0;
        for (int i = 0; i < 600; i++)
        {
            Run(1);
            left = MathF.Min(left, walker.Transform.Position.X);
        }

        Assert.True(left < -4.5f && Vector3.Distance(stop.Position, walker.Transform.Position) < 0.6f, $"{left} {walker.Transform.Position}");
    }

    [Fact]
    public void Keys_lead_over_kerbs_along_walls_and_not_over_the_edge()
    {
        Add(new Vector3(0, 0.1f, 0), new Vector3(20, 0.2f, 4));
        // The wall's near face is at z = 5.8, so a walker with a radius of 0.3 stops near 5.5. The
        // wall ends at x = 6, the yard at 10.
        Add(new Vector3(0, 1, 6), new Vector3(12, 2, 0.4f));
        walker.HearsKeys = true;
        Hold(Key.W, true);
        Run(80);
        Assert.Equal(0.2f, walker.Transform.Position.Y, 0.05f);
        Run(120);
        Assert.InRange(walker.Transform.Position.Z, 5, 5.6f);

        Hold(Key.D, true);
        Run(120);
        Assert.True(walker.Transform.Position.X > 5, "It slides along the wall.");
        Run(240);
        Assert.True(walker.Transform.Position is { X: < 10, Y: > -0.1f }, "It stops at the edge.");
    }

    [Fact]
    public void It_climbs_stairs_also_from_a_standstill_on_one_of_them()
    {
        Add(new Vector3(0, 1.125f, 1), new Vector3(3, 2.25f, 4));
        // Step n, from 0, is a block from the ground up to 0.25 * (n + 1). The last reaches 2 and
        // ends at z = -1, where the platform of height 2.25 begins.
        for (int step = 0; step < 8; step++) Add(new Vector3(0, 0.125f * (step + 1), -4 + (0.4f * step)), new Vector3(3, 0.25f * (step + 1), 0.4f));
        walker.HearsKeys = true;
        Hold(Key.W, true);
        // Halts partway up, so that the second climb has to start on a stair without a run-up.
        for (int i = 0; i < 60 && walker.Transform.Position.Y < 0.6f; i++) Run(1);
        Hold(Key.W, false);
        Run(30);
        Assert.InRange(walker.Transform.Position.Y, 0.4f, 1.6f);
        Hold(Key.W, true);
        for (int i = 0; i < 120 && walker.Transform.Position.Y < 2.2f; i++) Run(1);
        Assert.Equal(2.25f, walker.Transform.Position.Y, 0.06f);
    }

    private static void Hold(Key key, bool down)
    {
        if (down) InputFeed.Press(key);
        else InputFeed.Release(key);
    }

    private static void Add(Vector3 center, Vector3 size)
    {
        var box = new GameObject("Box").AddComponent<BoxCollider>();
        (box.Center, box.Size) = (center, size);
    }

    private static void Run(int frames)
    {
        for (; frames > 0; frames--) GameLoop.RunFrame(1 / 60.0);
    }
}
