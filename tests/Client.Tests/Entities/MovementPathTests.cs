/*
 * Checks where walls, slopes and the navigation mesh end an entity's movement skills, root motion,
 * teleports and jumps. The constructor lays a floor and a wall of box colliders, builds the
 * navigation surface from that state and only then creates the entity. Obstacles that a test adds
 * afterwards were therefore absent when the surface was built. Positions given to the skill
 * methods are arrays of x, y, z and yaw.
 */
using Engine.Navigation;
using Engine.Physics;
using KX.Const;
using KX.Entites;
using KX.Game;
using Scripting;

namespace Client.Tests.Entities;

/// <summary>A field of 40 by 40 metres, with a wall between x = 6 and x = 7 that can be passed at both ends.</summary>
public sealed class MovementPathTests : IDisposable
{
    /// <summary>
    /// xUnit creates the class anew for each test case, so each one starts with its own entity at
    /// the origin.
    /// </summary>
    private readonly EntityPlayer entity;

    public MovementPathTests()
    {
        // The floor is 1 m high and centred at y = -0.5, so that its top is at y = 0. The wall
        // covers z = -10 to 10, which leaves 10 m to pass at either end of the field.
        Place(new Vector3(0, -0.5f, 0), new Vector3(40, 1, 40));
        Place(new Vector3(6.5f, 2, 0), new Vector3(1, 4, 20));
        new GameObject("map").AddComponent<KX.MapCfgMgr>();
        new GameObject("surface").AddComponent<NavigationSurface>().Build();
        entity = new GameObject("entity").AddComponent<EntityPlayer>();
        entity.positionAgent = new GameObject("agent").Transform;
        entity.animatorView = entity.positionAgent.GameObject.AddComponent<AnimatorView>();
        entity.skeletonView = entity.positionAgent.GameObject.AddComponent<SkeletonView>();
        var head = entity.skeletonView.headNode = new GameObject("head").Transform;
        head.SetParent(entity.positionAgent);
        head.LocalPosition = new Vector3(0, 1.8f, 0);
    }

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>Movement skills end 0.6 metres before a wall.</summary>
    [Theory]
    [InlineData(4, 4)]
    [InlineData(10, 5.38f)]
    public void A_movement_skill_ends_at_a_wall(float target, float reached)
    {
        // The wall's face is at x = 6, so 0.6 m before it is 5.4, within Near's tolerance of the
        // expected 5.38. A target of 4 lies before that point and is reached.
        float[] tgtPos = [target, 0, 0, 90], answer = entity.GetMoveSkillPos([0, 0, 0, 0], tgtPos);
        Assert.Equal((reached, 90), (answer[0], answer[3]), Near);
        // A move that nothing shortens returns the target array itself, so whoever writes to the
        // answer then also changes the target.
        Assert.Equal(target == reached, ReferenceEquals(tgtPos, answer));
        // Here the last argument sets the gap: 1 m before the face at x = 6 gives 5, and the
        // nearer target of 4 is kept.
        Assert.Equal(MathF.Min(target, 5), entity.GetMoveSkillPosMinStopMoveDis([0, 0, 0, 0], [target, 0, 0, 90], 1)[0], 0.05f);
    }

    /// <summary>The hero's collider has a radius of 0.3 metres, so that he can be that close to a wall.</summary>
    [Fact]
    public void A_wall_next_to_an_entity_blocks_its_movement_skills_and_straight_moves()
    {
        // At 5.7 the entity is already closer to the wall than either gap. It has to stay exactly
        // there and must not be pushed back to 5.4 or 4, while moves away from the wall remain
        // possible.
        Vector3 place = new(5.7f, 0, 0), behindWall = new(7.5f, 0, 0);
        Assert.Equal(place.X, entity.GetMoveSkillPos([place.X, 0, 0, 0], [behindWall.X, 0, 0, 0])[0]);
        Assert.Equal(place.X, entity.GetMoveSkillPosMinStopMoveDis([place.X, 0, 0, 0], [behindWall.X, 0, 0, 0], 2)[0]);
        Assert.Equal(1, entity.GetMoveSkillPos([place.X, 0, 0, 0], [1, 0, 0, 0])[0]);

        entity.positionAgent!.Position = place;
        Assert.False(entity.CheckCanMoveTo(place, behindWall));
        Assert.True(entity.CheckCanMoveTo(place, new Vector3(4, 0, 0)));
    }

    [Fact]
    public void Root_motion_stops_at_a_static_wall()
    {
        using var lua = new LuaState();
        // The script hands the distance back unchanged, so that only the wall can shorten the
        // motion.
        entity.proxy = (LuaTable)lua.DoString("return { checkSkillAnimMoveDistance = function(_, direction, distance) return distance end }")!.First()!;
        Place(new Vector3(4.5f, 2, 0), new Vector3(1, 4, 60)).GameObject.Layer = LayerDefine.LYAER_STATIC_NOT_PASS_WALL;
        new ServerMovement(entity).ApplyRootMotion(new Vector3(5.2f, 0, 0));
        // The wall's face is at x = 4, and 3.38 leaves the same 0.62 m as 5.38 does before the
        // face at x = 6.
        Assert.Equal(3.38f, entity.GetClientPos().X, 0.01f);

        // Now he starts inside that gap. Twenty steps of 0.1 m would carry him 2 m if each let him
        // creep a little, hence the exact comparison.
        entity.positionAgent!.Position = new Vector3(3.7f, 0, 0);
        for (int i = 0; i < 20; i++) new ServerMovement(entity).ApplyRootMotion(new Vector3(0.1f, 0, 0));
        Assert.Equal(3.7f, entity.GetClientPos().X);
    }

    [Fact]
    public void A_teleport_skill_ends_at_an_obstacle_unless_a_path_around_it_leads_to_the_target()
    {
        // The target at 3 lies before the wall, the one at 10 behind it, where a path around an
        // end of the wall leads.
        Assert.Equal(3, Leap(3));
        Assert.Equal(10, Leap(10), 0.01f);
        Assert.Equal(10, Leap(10, targetHeight: 2), 0.01f);

        // No path around the wall leads there.
        Assert.InRange(Leap(30), 5.3f, 6);
        // This wall spans z = -30 to 30, beyond the field's edges at 20, so there is no way around
        // it.
        Place(new Vector3(4.5f, 2, 0), new Vector3(1, 4, 60)).GameObject.Layer = LayerDefine.LYAER_STATIC_NOT_PASS_WALL;
        Assert.InRange(Leap(10), 3.4f, 4);
        Assert.InRange(Leap(5.5f), 3.4f, 4);
        // From 3.8, just before the face at x = 4, a leap into the wall leaves him where he is.
        Assert.Equal(3.8f, Leap(4.3f, from: 3.8f));

        float Leap(float x, float from = 0, float targetHeight = 0) => entity.GetInstantMoveSkillPos([from, 0, 0, 0], [x, targetHeight, 0, 0], 1)[0];
    }

    [Fact]
    public void Skills_that_move_their_user_down_a_hill_end_at_a_wall_at_its_foot()
    {
        var hill = new GameObject("hill") { Layer = LayerDefine.LAYER_GROUND };
        // The ridge runs along z at x = -5, 2.5 m high, and falls to the ground at x = -9 and x =
        // -1.
        Vector3[] corners = [new(-9, 0, -30), new(-9, 0, 30), new(-5, 2.5f, -30), new(-5, 2.5f, 30), new(-1, 0, -30), new(-1, 0, 30)];
        hill.AddComponent<MeshCollider>().SetTriangles(corners, [0, 1, 2, 2, 1, 3, 2, 3, 4, 4, 3, 5]);
        // Without a wall both skills reach -12, which shows that the hill itself does not shorten
        // them.
        Assert.Equal((-12, -12), (Leap(), Walk()));
        // The wall's top is at y = 2, below the start at 2.5, so a probe at the height of the
        // start would pass over it.
        Place(new Vector3(-10, 0, 0), new Vector3(0.5f, 4, 60)).GameObject.Layer = LayerDefine.LYAER_STATIC_NOT_PASS_WALL;
        Assert.InRange(Leap(), -9.75f, -8.5f);
        Assert.InRange(Walk(), -9.15f, -8);

        float Leap() => entity.GetInstantMoveSkillPos([-5, 2.5f, 0, 0], [-12, 0, 0, 0], 1)[0];

        float Walk() => entity.GetMoveSkillPos([-5, 2.5f, 0, 0], [-12, 0, 0, 0])[0];
    }

    /// <summary>The map has no stored heights: at the wall, the search for the ground finds the wall's top.</summary>
    [Fact]
    public void Skills_that_move_their_user_end_at_a_low_wall_on_a_steep_slope()
    {
        const float slope = 1.2f;
        AddHill(slope);
        foreach (int layer in (ReadOnlySpan<int>)[LayerDefine.LAYER_GROUND, LayerDefine.LYAER_STATIC_NOT_PASS_WALL])
            Place(new Vector3(-20, 10 * slope, 0), new Vector3(0.2f, 3, 60)).GameObject.Layer = layer;

        // The wall's top is at 12 + 1.5 = 13.5, and even the lowest start, at x = -18.5, is at
        // 11.5 * 1.2 = 13.8. The target keeps the height of the start and so hangs in the air
        // above the slope.
        for (float from = -18.5f; from < -14; from += 0.05f)
        {
            float[] start = [from, (from + 30) * slope, 0, 0];
            Assert.InRange(entity.GetInstantMoveSkillPos(start, [-23, start[1], 0, 0], 1)[0], -20, from);
            Assert.InRange(entity.GetMoveSkillPos(start, [-23, start[1], 0, 0])[0], -20, from);
        }
    }

    [Fact]
    public void Path_distance_and_reachability_respect_walls_and_the_edge_of_the_navigation_mesh()
    {
        Assert.Equal(5, entity.CalculatePathDis(new Vector3(0, 0, 5)), 0.1f);
        // The way around an end of the wall is about 11.7 + 1 + 10.4 = 23 m long.
        Assert.InRange(entity.CalculatePathDis(new Vector3(10, 0, 0)), 20, 30);
        Assert.Equal(-10, entity.CalculatePathDisByPoints(default, new Vector3(10, 0, 0), 10));
        // Failures give negative results: here the target is 5 m beyond the edge at z = 20, and
        // below the start is off the field.
        Assert.InRange(entity.CalculatePathDis(new Vector3(0, 0, 25)), -6, -5);
        Assert.Equal(-0.1f, entity.CalculatePathDisByPoints(new Vector3(90, 0, 90), default, 10));
        Assert.Equal((true, false), (entity.Reachable(new Vector3(10, 0, 0)), entity.Reachable(new Vector3(0, 50, 60))));

        Assert.True(entity.CheckCanMoveTo(default, new Vector3(3, 0, 0)));
        Assert.False(entity.CheckCanMoveTo(default, new Vector3(10, 0, 0)));
        Assert.Equal(0, entity.GetNearestPoint(90, 10, 6, 90).X, 0.01f);
        Assert.Equal(default, entity.GetNearestPoint(90, 10, 6, 0));
    }

    [Fact]
    public void The_height_and_duration_of_a_jump_follow_from_its_initial_speed_and_gravity()
    {
        // Speed 5 and gravity 10 give a height of 5² / (2 * 10) = 1.25 and a duration of 2 * 5 /
        // 10 = 1. The tolerances allow for sampling once per frame.
        entity.PlayJump(5, 10);
        float highest = 0, time = 0;
        for (; entity.IsJumping(); time += 0.02f)
        {
            GameLoop.RunFrame(0.02);
            highest = MathF.Max(highest, entity.GetClientPos().Y);
        }

        Assert.Equal(1.25f, highest, 0.06f);
        Assert.Equal(1, time, 0.05f);
        Assert.Equal(0, entity.GetClientPos().Y, 0.001f);
    }

    [Fact]
    public void A_character_who_jumps_up_a_steep_slope_at_a_gallop_stays_above_the_ground()
    {
        // The ground rises at 9 m/s under him, faster than his initial 5.5, so the jump's own
        // curve would take him below it from the first frame.
        const float slope = 1, speed = 9, frame = 0.02f;
        AddHill(slope);
        entity.positionAgent!.Position = new Vector3(-25, 5 * slope, 0);
        entity.PlayJump(5.5f, 14);
        while (entity.IsJumping())
        {
            entity.positionAgent.Position += new Vector3(speed * frame, 0, 0);
            GameLoop.RunFrame(frame);
            var place = entity.GetClientPos();
            Assert.InRange(place.Y, ((place.X + 30) * slope) - 0.01f, 100);
        }
    }

    /// <summary>
    /// Only x has a tolerance; the yaw must be equal.
    /// </summary>
    private static bool Near((float X, float Yaw) a, (float X, float Yaw) b) => MathF.Abs(a.X - b.X) < 0.05f && a.Yaw == b.Yaw;

    /// <summary>Adds a slope that rises from x = -30 to x = 0.</summary>
    private static void AddHill(float slope)
    {
        var hill = new GameObject("hill") { Layer = LayerDefine.LAYER_GROUND };
        hill.AddComponent<MeshCollider>().SetTriangles([new(-30, 0, -30), new(-30, 0, 30), new(0, 30 * slope, -30), new(0, 30 * slope, 30)], [0, 1, 2, 2, 1, 3]);
    }

    /// <summary>
    /// Callers that need another layer than the ground set it on the returned transform's object.
    /// </summary>
    private static Transform Place(Vector3 position, Vector3 size)
    {
        var thing = new GameObject("thing") { Layer = LayerDefine.LAYER_GROUND };
        thing.Transform.Position = position;
        thing.AddComponent<BoxCollider>().Size = size;
        return thing.Transform;
    }
}
