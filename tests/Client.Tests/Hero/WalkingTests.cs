/*
 * Simulates the player's hero in a small physics and navigation scene and checks where he ends up,
 * which way he faces and which state he is in. The constructor builds the ground, a wall, the
 * navigation surface and the hero, whom a Lua script creates, and connects an input manager to his
 * motor. The tests then give orders through the stick, the motor, the entity or Lua, and advance
 * time themselves with GameLoop.RunFrame. The global Lua table hero, filled in the constructor, is
 * shared with the later scripts, which add callbacks to it.
 */
using Client.Tests.Entities;
using Engine.Navigation;
using Engine.Physics;
using KX;
using KX.Const;
using KX.Entites;
using KX.Game;
using KX.Manager;
using Scripting;

namespace Client.Tests.Hero;

/// <summary>The hero on a plain of 40 by 40 metres, with a wall between x = 5 and x = 6.</summary>
public sealed class WalkingTests : IDisposable
{
    /// <summary>
    /// Seconds per simulated frame: 50 frames make one second, so a loop of 150 frames lasts 3
    /// seconds. Tests that need longer frames pass their own step.
    /// </summary>
    private const float Frame = 0.02f;

    private readonly TemporaryGame game = new();
    private readonly EntityMainPlayer hero;
    private readonly InputManager hand = new();

    /// <summary>
    /// The order matters: the ground and the wall are placed before the surface is built from them,
    /// and the template is in the pool before the script creates the hero. Obstacles that a test
    /// places itself come after that build.
    /// </summary>
    public WalkingTests()
    {
        EntityTests.AddManagers(game);
        var template = new GameObject("MainPlayer");
        var agent = new GameObject("agent", typeof(CharacterController), typeof(NavigationAgent), typeof(NavigationObstacle)) { Layer = LayerDefine.LAYER_MAIN_PLAYER };
        agent.Transform.SetParent(template.Transform);
        // Agent and obstacle sit on the same object, and an enabled obstacle cuts a hole into the
        // mesh where the hero stands, so he begins with it switched off.
        agent.GetComponent<NavigationObstacle>()!.Enabled = false;
        var body = agent.GetComponent<CharacterController>()!;
        (body.Center, body.Radius, body.Height) = (new Vector3(0, 0.9f, 0), 0.3f, 1.75f);
        AppFacade.spawnPool.CreatePool("adapter/actors/MainPlayer.prefab", template);

        // Place centres a box on its position, so the top of the ground is at -0.5 + 1 / 2 = 0,
        // and it reaches 20 metres from the origin along x and z.
        Place(new Vector3(0, -0.5f, 0), new Vector3(40, 1, 40));
        Place(new Vector3(5.5f, 1, 0), new Vector3(1, 4, 40));
        new GameObject("surface").AddComponent<NavigationSurface>().Build();
        // The result of CreateEntity is not used. The entity is handed to registerActor, which
        // stores it in the hero table, and the last line of the script returns it from there, so
        // the cast relies on that callback having run by then.
        hero = (EntityMainPlayer)AppFacade.luaManager.DoString("""
            EntityConfig = { entityTypes = { MainPlayer = "KX.Entites.EntityMainPlayer" } }
            local function yes() return true end
            hero = { id = 1, isMainPlayer = true, canStickMove = yes, checkMoveState = yes, registerActor = function(self, entity) self.entity = entity end }
            KX.AppFacade.entityManager:CreateEntity("Player", hero)
            return hero.entity
            """)![0]!;
        // From here on, hand.InGameNaviMove reaches the motor through this event, so the tests
        // steer with plain stick coordinates.
        hand.eventInGameNaviMove += hero.playerMotorView!.HandleStickMove;
        GameLoop.RunFrame(Frame);
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_stick_moves_the_hero_in_the_same_frame_and_along_walls()
    {
        // The hero still faces 0 degrees, so a stick pushed to the right gives a heading of 90
        // degrees and a movement along x alone.
        hand.InGameNaviMove(1, 0);
        GameLoop.RunFrame(Frame);
        Assert.Equal(hero.playerMotorView!.speed * Frame, hero.GetClientPos().X, 0.001f);
        Assert.Equal((ENTITY_STATE.STICK_MOVE, 90f), (hero.State, MathF.Round(hero.GetFaceTo())));

        // Without a camera, the stick is relative to the hero's own direction.
        for (int i = 0; i < 100; i++)
        {
            // Facing is reset in each round so that "forward" keeps meaning 45 degrees, equally
            // towards the wall and along it.
            hero.SetFaceTo(45);
            hand.InGameNaviMove(0, 1);
            GameLoop.RunFrame(Frame);
        }

        // The wall begins at x = 5 and the controller has a radius of 0.3, so x has to stay below
        // 4.7, while z keeps growing because the hero slides along the wall.
        Assert.InRange(hero.GetClientPos().X, 4.3f, 4.5f);
        Assert.InRange(hero.GetClientPos().Z, 5, 8);
        // The stick direction is held across frames until another one arrives, so it takes an
        // explicit zero to bring the hero to rest.
        hand.InGameNaviMove(0, 0);
        GameLoop.RunFrame(Frame);
        Assert.Equal(ENTITY_STATE.IDLE, hero.State);
    }

    [Fact]
    public void A_rider_keeps_his_speed_at_20_frames_a_second_and_never_passes_through_a_wall()
    {
        // This wall is only 0.1 metres thick, from x = 2.95 to 3.05, so a single long step could
        // jump over it.
        Place(new Vector3(3, 1, 0), new Vector3(0.1f, 4, 40));
        hero.SetMoveSpeed(9);
        hero.SetAgentPosition(0, 0, 0, 90);
        hand.InGameNaviMove(0, 1);
        GameLoop.RunFrame(0.05);
        Assert.Equal(0.45f, hero.GetClientPos().X, 0.001f);
        // At speed 9, a frame of 0.3 seconds would cover 2.7 metres, from 0.45 to 3.15 and thus
        // beyond the wall. The hero has to stop before it, with his centre at 2.95 - 0.3 = 2.65 at
        // most.
        for (int i = 0; i < 10; i++) GameLoop.RunFrame(0.3);
        Assert.InRange(hero.GetClientPos().X, 1.5f, 2.7f);
    }

    /// <summary>The hero runs against the middle of a post, against its edge, or hardly touches it.</summary>
    /// <param name="beside">The hero's sideways offset from the middle of the post, in metres.</param>
    [Theory]
    [InlineData(0, false)]
    [InlineData(0.7f, true)]
    [InlineData(1.04f, true)]
    [InlineData(-0.95f, true)]
    public void The_hero_goes_around_the_edge_of_a_post_but_stops_at_its_middle(float beside, bool passes)
    {
        // The post covers x from -0.5 to 0.5 and z from 2.5 to 3.5. With an offset of 0.7, the
        // controller of radius 0.3 overlaps the edge by 0.1 and has to be pushed aside; with 0
        // there is no nearer side to slide to.
        Place(new Vector3(0, 1, 3), new Vector3(1, 4, 1));
        hero.SetAgentPosition(beside, 0, 0, 0);
        for (int i = 0; i < 120; i++)
        {
            hero.SetFaceTo(0);
            hand.InGameNaviMove(0, 1);
            GameLoop.RunFrame(Frame);
        }

        // Beyond z = 4.5 the hero is a full metre behind the post, so merely touching its rear
        // does not count as passing.
        Assert.Equal(passes, hero.GetClientPos().Z > 4.5f);
    }

    [Fact]
    public void A_tap_moves_the_hero_to_the_tapped_position_unless_the_stick_takes_over_on_the_way()
    {
        // The state changes within this call, before a frame has run. The target is 5 metres away
        // (4 and 3 along the axes), and the 80 frames give him 1.6 seconds to get there.
        hero.playerMotorView!.HandleClickMove(new Vector3(-4, 0, 3));
        Assert.Equal(ENTITY_STATE.CLICK_MOVE, hero.State);
        for (int i = 0; i < 80; i++) GameLoop.RunFrame(Frame);
        Assert.InRange(Vector3.Distance(new Vector3(-4, 0, 3), hero.GetClientPos()), 0, 0.1f);
        // The navigation agent is enabled only for the path: arriving has to switch it off again,
        // just as the stick does further down.
        Assert.Equal((ENTITY_STATE.IDLE, false), (hero.State, hero.playerMotorView.navAgent!.Enabled));

        // The stick takes over at once.
        hero.playerMotorView.HandleClickMove(default);
        GameLoop.RunFrame(Frame);
        hand.InGameNaviMove(0, 1);
        GameLoop.RunFrame(Frame);
        Assert.Equal((ENTITY_STATE.STICK_MOVE, false), (hero.State, hero.playerMotorView.navAgent.Enabled));
    }

    [Fact]
    public void A_path_requested_in_mid_air_begins_after_the_landing()
    {
        // The hero starts 6 metres above the ground, and CheckInitState makes him fall, so both
        // requests below arrive while no path can begin.
        hero.SetAgentPosition(2, 6, 0, 0);
        hero.CheckInitState();
        GameLoop.RunFrame(Frame);
        hero.NaviTo([-2, 0, 3, 0]);
        // The later request replaces the waiting one, so the hero must end at x = -4 and not at
        // -2. The 3 seconds that follow cover both the fall and the walk.
        hero.ChaseTo(-4, 0, 3, 0);
        for (int i = 0; i < 150; i++) GameLoop.RunFrame(Frame);
        Assert.Equal(ENTITY_STATE.IDLE, hero.State);
        Assert.Equal(0, Vector3.Distance(new Vector3(-4, 0, 3), hero.GetClientPos()), 0.1f);
    }

    /// <summary>The server can put the hero back into the water, for example, in the frame in which the player taps.</summary>
    [Fact]
    public void A_hero_who_is_teleported_off_the_mesh_ends_his_path()
    {
        hero.forbidFreeFall = true;
        hero.playerMotorView!.HandleClickMove(new Vector3(-4, 0, 3));
        // The ground ends at x = 20, so x = 30 is off the mesh. No frame runs between the tap and
        // this call, which means the path is still at its very beginning when the hero is moved.
        hero.ForceSyncPosition2(30, 0, 0, 0);
        for (int i = 0; i < 3; i++) GameLoop.RunFrame(Frame);
        Assert.Equal(ENTITY_STATE.IDLE, hero.State);
    }

    /// <summary>The callback is raised during a change of state, so its own request is the newer one.</summary>
    [Theory]
    [InlineData("hero.onNaviStopped = once(function() entity:NaviTo { -4, 0, -3, 0 } end) entity:NaviTo { -2, 0, 3, 0 }", ENTITY_STATE.IDLE, -4, -3)]
    [InlineData("hero.onNaviStopped = once(function() entity:NaviTo { -4, 0, -3, 0 } end) entity:NaviTo { -2, 0, 3, 0 } entity:EnterSkillState()", ENTITY_STATE.IDLE, -4, -3)]
    [InlineData("hero.onSkillEnd = function() entity:ChaseTo(-4, 0, -3, 0) end entity:EnterSkillState() entity:OnSkillEnd()", ENTITY_STATE.IDLE, -4, -3)]
    [InlineData("hero.onSkillEnd = function() entity:LockMove(true) end entity:EnterSkillState() entity:OnSkillEnd()", ENTITY_STATE.LOCKED, 0, 0)]
    [InlineData("hero.onSkillEnd = once(function() entity:ChaseTo(-4, 0, -3, 0) end) entity:EnterSkillState() breaks = true entity:NaviTo { -2, 0, 3, 0 }", ENTITY_STATE.IDLE, -4, -3)]
    public void A_move_or_lock_requested_in_a_state_change_callback_overrides_that_state_change(string script, ENTITY_STATE state, float x, float z)
    {
        // The callbacks made by once clear both fields before they act, because the action can
        // itself change the state and would otherwise call them again. The global breaks is nil,
        // and so forbids a move to interrupt a skill, until a case sets it to true.
        AppFacade.luaManager.DoString($$"""
            local entity = KX.Entites.EntityMainPlayer.p
            function once(action) return function(self) self.onNaviStopped, self.onSkillEnd = nil, nil action() end end
            hero.checkCanMoveBreakSkill = function() return breaks end
            {{script}}
            """);
        // A skill can still be running here, as in the second case, whose script ends with
        // EnterSkillState. Ending it lets the waiting path start, while in the LOCKED case the
        // same call must not undo the lock.
        for (int i = 0; i < 20; i++) GameLoop.RunFrame(Frame);
        hero.OnSkillEnd();
        for (int i = 0; i < 150; i++) GameLoop.RunFrame(Frame);
        Assert.Equal(state, hero.State);
        Assert.Equal(0, Vector3.Distance(new Vector3(x, 0, z), hero.GetClientPos() with { Y = 0 }), 0.3f);
    }

    [Fact]
    public void The_hero_comes_to_rest_after_random_requests_of_scripts_and_callbacks()
    {
        // The counter left bounds the requests made by callbacks: after begin(2), the first two
        // callbacks each make another request and later ones do nothing. Without it, requests and
        // callbacks could trigger each other endlessly. The goals have x from -6 to -2, on the
        // side away from the wall.
        AppFacade.luaManager.DoString("""
            local entity = KX.Entites.EntityMainPlayer.p
            local function goal() return math.random(-6, -2), 0, math.random(-6, 6), 0 end
            local requests = {
              function() entity:NaviTo { goal() } end, function() entity:ChaseTo(goal()) end, function() entity:ForceSyncPosition2(goal()) end,
              function() entity:EnterSkillState() end, function() entity:OnSkillEnd() end, function() entity:StopMove() end,
              function() entity:LockMove(true) end, function() entity:LockMove(false) end, function() entity:StopNavi() end,
            }
            local left = 0
            local function request() requests[math.random(#requests)]() end
            local function respond()
              left = left - 1
              if left >= 0 then request() end
            end
            for _, callback in ipairs { "onNaviStopped", "onSkillEnd", "playerStartMove", "playerStopMove" } do hero[callback] = respond end
            hero.checkCanMoveBreakSkill = function() return math.random(2) == 1 end
            function begin(responses) left = responses request() end
            """);
        // Seeding makes a run repeatable, but the hero is not reset between seeds: each one starts
        // from the position and state that the previous one left, so a failing seed may need those
        // before it.
        for (int seed = 1; seed <= 500; seed++)
        {
            AppFacade.luaManager.DoString($"math.randomseed({seed})");
            for (int i = 0; i < 18; i++)
            {
                // Six times per seed, at frames 0, 3, 6, 9, 12 and 15, so new requests arrive
                // while earlier ones are still being carried out.
                if (i % 3 == 0) AppFacade.luaManager.DoString("begin(2)");
                GameLoop.RunFrame(Frame);
            }

            // A last request without any responses from callbacks, so that nothing new is started
            // during the 5 seconds in which the hero has to come to rest.
            AppFacade.luaManager.DoString("begin(0)");
            hero.OnSkillEnd();
            for (int i = 0; i < 250; i++) GameLoop.RunFrame(Frame);
            var place = hero.GetClientPos();
            GameLoop.RunFrame(Frame);
            // At rest means that the agent is off and that one more frame does not change the
            // position. The seed is part of both tuples only so that a failure shows it.
            Assert.Equal((seed, false, place), (seed, hero.playerMotorView!.navAgent!.Enabled, hero.GetClientPos()));
        }
    }

    [Fact]
    public void A_tap_during_a_skill_moves_the_hero_afterwards_unless_the_stick_is_used()
    {
        foreach (bool usesStick in (bool[])[false, true])
        {
            // The first pass ends at the tapped position, so the second one has to be put back to
            // the origin.
            hero.SetAgentPosition(0, 0, 0, 0);
            hero.EnterSkillState();
            hero.playerMotorView!.HandleClickMove(new Vector3(-4, 0, 3));
            for (int i = 0; i < 30; i++) GameLoop.RunFrame(Frame);
            // After 0.6 seconds the tap has neither interrupted the skill nor moved the hero; it
            // is only remembered. Height is left out of the comparison.
            Assert.Equal((ENTITY_STATE.SKILL, default), (hero.State, hero.GetClientPos() with { Y = 0 }));
            if (usesStick)
            {
                // One frame of stick input during the skill is enough to discard the remembered
                // tap, even though the stick is released before the skill ends.
                hand.InGameNaviMove(0, 1);
                GameLoop.RunFrame(Frame);
                hand.InGameNaviMove(0, 0);
            }

            hero.OnSkillEnd();
            for (int i = 0; i < 100; i++) GameLoop.RunFrame(Frame);
            Assert.Equal(!usesStick, Vector3.Distance(new Vector3(-4, 0, 3), hero.GetClientPos()) < 0.1f);
        }
    }

    [Fact]
    public void The_hero_turns_to_a_position_at_the_angular_speed()
    {
        float[] east = [5, 0, 0];
        hero.proxy!.Set("isLerpRoate", true);
        // The target lies at 90 degrees, so at 450 degrees a second each frame of 0.1 seconds
        // turns the hero by 45: halfway after the first, there after the second.
        hero.SetAngularSpeed(450);
        hero.FaceToTarget(east);
        GameLoop.RunFrame(0.1);
        Assert.Equal((45f, false), (MathF.Round(hero.GetFaceTo()), hero.IsFaceTo(east)));
        GameLoop.RunFrame(0.1);
        Assert.True(hero.IsFaceTo(east));
    }

    [Fact]
    public void A_hero_in_mid_air_falls_and_lands_on_the_next_collider()
    {
        // The block's top is at 2 + 1 / 2 = 2.5. The hero has to land there and not on the ground
        // at 0, which lies below it.
        Place(new Vector3(0, 2, 10), new Vector3(4, 1, 4));
        hero.SetAgentPosition(0, 8, 10, 0);
        hero.CheckInitState();
        Assert.True(hero.isFreeFall);
        // The limit of 100 frames keeps the test from hanging if the hero never lands.
        for (int i = 0; i < 100 && hero.isFreeFall; i++) GameLoop.RunFrame(Frame);
        Assert.Equal(2.5f, hero.GetClientPos().Y, 0.03f);
    }

    /// <summary>
    /// A standing hero is an obstacle, which has cut a hole into the navigation mesh. The hero only starts when the hole is closed.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_second_move_or_stop_request_before_the_hero_starts_to_walk_replaces_the_first(bool isHalt)
    {
        var motor = hero.playerMotorView!;
        motor.OpenNavMeshObstacleCarve();
        for (int i = 0; i < 8; i++) GameLoop.RunFrame(Frame);
        Assert.True(motor.navObs!.Enabled);
        hero.NaviTo([-4, 0, 3, 0]);
        // No frame runs between the two requests, so the first has not started yet. A halt must
        // leave the hero at the origin, and a second path must lead to z = -3 instead of 3.
        if (isHalt) hero.ChangeState(ENTITY_STATE.IDLE);
        else hero.NaviTo([-4, 0, -3, 0]);
        for (int i = 0; i < 150; i++) GameLoop.RunFrame(Frame);
        Assert.Equal(0, Vector3.Distance(isHalt ? default : new Vector3(-4, 0, -3), hero.GetClientPos() with { Y = 0 }), 0.3f);
    }

    /// <summary>When the camera no longer steers the flight, the hero loses its speed at once, and sinks to the ground while it glides.</summary>
    [Fact]
    public void A_gliding_hero_sinks_to_the_ground_at_a_limited_speed()
    {
        new GameObject("map").AddComponent<MapCfgMgr>();
        hero.proxy!.Set("canStickFly", LuaValue.From(AppFacade.luaManager.DoString("return function() return true end")![0]));
        hero.SetFlyMode(FlyMode.Forward);
        hero.SetAutoForward(true);
        hero.ChangeFlyState(true);
        // A negative angle about x points the nose up, so forward flight gains height.
        hero.positionAgent!.EulerAngles = new Vector3(-60, 0, 0);
        for (int i = 0; i < 60; i++) GameLoop.RunFrame(Frame);
        float height = hero.GetClientPos().Y;
        Assert.True(height > 1);
        hero.SetFlyMode(FlyMode.Normal);
        // Checked before another frame runs: the change of mode itself has to clear the speed and
        // level the hero.
        Assert.Equal((default, 0f), (hero.forwardFlySpeed, MathF.Round(hero.positionAgent.EulerAngles.X)));
        hand.InGameNaviMove(-1, 0);
        GameLoop.RunFrame(Frame);
        // Sinking at 5 metres a second lowers him by 0.1 metres in this frame, although the stick
        // points sideways.
        Assert.Equal(height - (5 * Frame), hero.GetClientPos().Y, 0.02f);
        // The stick is reversed halfway, and he must keep sinking in both directions. These 1.2
        // seconds are enough for 6 metres of height.
        for (int i = 0; i < 60; i++)
        {
            hand.InGameNaviMove(0, i < 30 ? 1 : -1);
            GameLoop.RunFrame(Frame);
        }

        Assert.Equal(0, hero.GetClientPos().Y, 0.1f);
    }

    /// <summary>The hero reaches the speed of a boost, slows down gradually after it, and is upright after the flight.</summary>
    [Fact]
    public void Forward_flight_is_limited_in_speed_and_height_and_slows_down_gradually_after_a_boost()
    {
        hero.proxy!.Set("canStickFly", LuaValue.From(AppFacade.luaManager.DoString("return function() return true end")![0]));
        hero.SetFlyMode(FlyMode.Forward);
        hero.SetAutoForward(true);
        hero.InitFlyMaxY(3);
        hero.ChangeFlyState(true);
        hero.positionAgent!.EulerAngles = new Vector3(-45, 0, 0);
        hero.ChangeBoostState(true);
        for (int i = 0; i < 60; i++) GameLoop.RunFrame(Frame);
        // Both values are compared without a tolerance, so speed and height have to be held
        // exactly at their limits, not just near them.
        Assert.Equal((10f, 3f), (hero.forwardFlySpeed.Length(), hero.GetClientPos().Y));
        hero.ChangeBoostState(false);
        GameLoop.RunFrame(Frame);
        // One frame of 0.02 seconds takes off 0.1, a deceleration of 5 metres per second squared,
        // instead of a jump back to the normal speed.
        Assert.Equal(9.9f, hero.forwardFlySpeed.Length(), 0.01f);
        hero.ChangeFlyState(false);
        Assert.Equal((0f, default), (MathF.Round(hero.positionAgent.EulerAngles.X), hero.forwardFlySpeed));
    }

    /// <summary>
    /// Adds a box of ground, centred on the position, so its top is at position.Y + size.Y / 2.
    /// </summary>
    private static void Place(Vector3 position, Vector3 size)
    {
        var thing = new GameObject("thing") { Layer = LayerDefine.LAYER_GROUND };
        thing.Transform.Position = position;
        thing.AddComponent<BoxCollider>().Size = size;
    }
}
