/*
 * Tests the collision checks of MoveUtil against boxes placed in an otherwise empty scene. Each
 * test builds its obstacles with Place, asks about a step, teleport, skill, flight or swim of one
 * Walker, and compares the answer with the direction and distance that the check wrote back
 * through its ref parameters. Walker lets a test decide whether the entity jumps and where its
 * head is. Scene and managers are global, so Dispose clears both after each test.
 */
using Engine.Physics;
using KX;
using KX.Const;
using KX.Core;
using KX.Entites;
using KX.Manager;
using KX.Utility;

namespace Client.Tests.Movement;

public sealed class MoveTests : IDisposable
{
    private readonly Walker walker = new GameObject("walker").AddComponent<Walker>();

    /// <summary>
    /// CheckCanMoveTo gets no start position, so it has to take it from the entity. With the agent
    /// set to the walker's own transform, a test moves the start by setting Transform.Position.
    /// </summary>
    public MoveTests() => walker.positionAgent = walker.Transform;

    public void Dispose()
    {
        Scenes.DestroyAll();
        Facade.End();
    }

    /// <summary>The wall begins at x = 2, and the radius of a body is 0.6.</summary>
    /// <param name="x">The position before the step.</param>
    /// <param name="z">The sideways part of the direction; the part towards the wall is 1.</param>
    /// <param name="thenX">X of the direction of this step after the check: along the wall if the step was redirected.</param>
    [Theory]
    [InlineData(0, 0, true, 0.5f, 1, 0)]
    [InlineData(1.365f, 0, true, 0.015f, 1, 0)]
    [InlineData(1.385f, 1, true, 0.3536f, 0, 1)]
    [InlineData(1.385f, -1, true, 0.3536f, 0, -1)]
    [InlineData(1.385f, 0, false, 0.5f, 1, 0)]
    [InlineData(1.395f, 1, false, 0.5f, 0.7071f, 0.7071f)]
    public void A_wall_shortens_redirects_or_prevents_a_step(float x, float z, bool goes, float distance, float thenX, float thenZ)
    {
        Place(new Vector3(2.5f, 0, 0), new Vector3(1, 4, 20), LayerDefine.LAYER_GROUND);
        walker.Transform.Position = new Vector3(x, 0, 0);
        var direction = Vector3.Normalize(new Vector3(1, 0, z));
        float moveDistance = 0.5f;
        // A step keeps 0.02 to the wall: from 1.365 the gap is 2 - 1.365 - 0.6 = 0.035, which
        // leaves 0.015 to go. From 1.385 the gap is 0.015, so a diagonal step keeps its sideways
        // part alone, 0.5 x 0.7071 = 0.3536, and a straight one is refused. A refused step leaves
        // direction and distance unchanged.
        Assert.Equal(goes, MoveUtil.CheckCanMoveTo(walker, 5, ref direction, ref moveDistance));
        Assert.Equal(distance, moveDistance, 0.001f);
        AssertNear(new Vector3(thenX, 0, thenZ), direction);
    }

    [Fact]
    public void A_slope_redirects_a_step_upwards_but_stops_a_jump()
    {
        var ramp = Place(new Vector3(4, 0, 0), new Vector3(10, 0.1f, 10), LayerDefine.LAYER_GROUND);
        ramp.EulerAngles = new Vector3(0, 0, 30);
        var direction = Vector3.UnitX;
        float moveDistance = 0.5f;
        Assert.True(MoveUtil.CheckCanMoveTo(walker, 10, ref direction, ref moveDistance));
        // The direction now follows the ramp of 30 degrees: cos 30 = 0.866 and sin 30 = 0.5.
        AssertNear(new Vector3(0.866f, 0.5f, 0), direction);
        Assert.True(MoveUtil.CheckDirSlope(direction));

        walker.Jumps = true;
        walker.Transform.Position = new Vector3(0, 1, 0);
        // The first check has overwritten the direction, so it has to be reset to horizontal
        // before the jump is tried.
        direction = Vector3.UnitX;
        Assert.False(MoveUtil.CheckCanMoveTo(walker, 10, ref direction, ref moveDistance));
    }

    [Fact]
    public void Static_walls_block_teleports_and_movement_skills()
    {
        Place(new Vector3(2.5f, 0, 0), new Vector3(1, 4, 20), LayerDefine.LYAER_STATIC_NOT_PASS_WALL);
        var direction = Vector3.UnitX;
        float moveDistance = 10;
        Assert.False(MoveUtil.CheckCanSkillMoveTo(walker, Vector3.Zero, ref moveDistance, ref direction));
        // The distance is shortened even though the result is false: the wall's face at 2, less
        // the radius 0.6 and the margin 0.02, gives 1.38.
        Assert.Equal(1.38f, moveDistance, 0.001f);
        // This check answers the opposite question, so true means that a wall is in the way.
        Assert.True(MoveUtil.CheckRayColliderDwall(walker, Vector3.Zero, 10, Vector3.UnitX, 1));
        Assert.False(MoveUtil.CheckCanInstantMoveTo(walker, Vector3.Zero, 10, Vector3.UnitX, 1));
    }

    [Fact]
    public void A_teleport_passes_a_slope_but_neither_the_corner_of_a_wall_nor_a_wall_on_the_slope()
    {
        var ramp = Place(new Vector3(4, 0, 0), new Vector3(10, 0.1f, 10), LayerDefine.LAYER_GROUND);
        ramp.EulerAngles = new Vector3(0, 0, 30);
        Assert.True(CanTeleport());

        // Its foot is higher than the line at the start.
        var wall = Place(new Vector3(7, 4, 0), new Vector3(0.5f, 5, 20), LayerDefine.LAYER_GROUND);
        Assert.False(CanTeleport());
        // The wall now spans z from 0.15 to 20.15. A ray along z = 0 would miss it by 0.15, but a
        // body with the radius 0.6 would hit its corner.
        wall.Position = new Vector3(1.5f, 0, 10.15f);
        Assert.False(CanTeleport());

        bool CanTeleport() => MoveUtil.CheckCanInstantMoveTo(walker, Vector3.Zero, 10, Vector3.UnitX, 1);
    }

    [Fact]
    public void A_flight_stops_before_a_wall_ahead_and_slides_along_an_oblique_one()
    {
        walker.Head = new GameObject("head").Transform;
        walker.Head.Position = new Vector3(0, 2, 0);
        var free = Vector3.UnitX;
        Assert.True(MoveUtil.CheckCanFlyForward(walker, Vector3.UnitX, 1, ref free));
        Assert.Equal(Vector3.UnitX, free);

        var wall = Place(new Vector3(1.5f, 0, 0), new Vector3(1, 10, 20), LayerDefine.LAYER_GROUND);
        var step = Vector3.UnitX * 2;
        Assert.True(MoveUtil.CheckCanFlyForward(walker, Vector3.UnitX, 2, ref step));
        // The wall's face is at x = 1, and the step of 2 is cut to 0.1, so the flight ends 0.9
        // before it.
        AssertNear(new Vector3(0.1f, 0, 0), step);

        wall.Position = new Vector3(0.9f, 0, 0);
        Assert.False(MoveUtil.CheckCanFlyForward(walker, Vector3.UnitX, 1, ref step));
        var aslant = Vector3.Normalize(new Vector3(1, 0, 1));
        // With the face at 0.4 there is no room ahead. The oblique direction loses its x part and
        // keeps z, 1 x 0.707, which is the slide along the wall.
        Assert.True(MoveUtil.CheckCanFlyForward(walker, aslant, 1, ref step));
        AssertNear(new Vector3(0, 0, 0.707f), step);
    }

    [Fact]
    public void Entities_swim_only_in_water_with_the_ground_material_ocean()
    {
        // The box reaches from -5 to 5 in x and z, and its top is at y = 0. Water alone isn't
        // enough: the check stays false until a manager reports the ground material ocean.
        var sea = Place(new Vector3(0, -5, 0), Vector3.One * 10, LayerDefine.LAYER_WATER);
        Assert.False(MoveUtil.CheckInWater(walker, 0, 0, 0));

        _ = new GameObject(StartUp.gameMgrName);
        // Inside this class the name means the nested subclass below, which reports ocean at each
        // position.
        AppFacade.instance.AddManager(typeof(FootstepsManager));
        Assert.True(MoveUtil.CheckInWater(walker, 0, 0, 0));

        // The server sets the position of other players, who swim until it moves them elsewhere.
        var other = new GameObject("other").AddComponent<EntityPlayer>();
        other.positionAgent = new GameObject("agent").Transform;
        GameLoop.RunFrame(0.02);
        Assert.True(other.isSwimming);
        // x = 20 is beyond the edge of the water at 5. The swimming state changes in the next
        // frame, which is why a frame has to run before each check.
        other.ServerMoveTo(20, 0, 0, 0);
        GameLoop.RunFrame(0.02);
        Assert.False(other.isSwimming);

        sea.GameObject.Layer = LayerDefine.LAYER_GROUND;
        Assert.False(MoveUtil.CheckInWater(walker, 0, 0, 0));
    }

    [Fact]
    public void A_downward_raycast_returns_the_distance_to_the_ground()
    {
        Place(new Vector3(0, -5, 0), Vector3.One * 10, LayerDefine.LAYER_GROUND);
        Assert.True(MoveUtil.DoubleDownRayCast(walker, new Vector3(0, 1, 0), out var hit, 2));
        // The ray starts at y = 1 and the box ends at y = 0, well within the maximum of 2.
        Assert.Equal(1, hit.Distance, 0.001f);
    }

    private static Transform Place(Vector3 position, Vector3 size, int layer)
    {
        var thing = new GameObject("thing") { Layer = layer };
        thing.Transform.Position = position;
        thing.AddComponent<BoxCollider>().Size = size;
        return thing.Transform;
    }

    /// <summary>
    /// The tolerance applies to the distance between the two points, and leaves room for expected
    /// values rounded to three digits.
    /// </summary>
    private static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.002f, $"expected {expected}, got {actual}");

    private sealed class Walker : MovableEntity
    {
        public bool Jumps { get; set; }

        public Transform? Head { get; set; }

        public override Transform? headNode => Head;

        public override bool IsJumping() => Jumps;
    }

    /// <summary>Returns the ground material "ocean" everywhere.</summary>
    private sealed class FootstepsManager : KX.Manager.FootstepsManager
    {
        public override Footsteps? getFootstepInfo(float x, float z) => new() { material = OCEAN_MAT };
    }
}
