/*
 * Runs CameraView with its rig, curves and collisions through real frames and checks where the
 * camera ends up. The constructor builds a hero, a target 1.5 above its position, a rig with
 * ShakeTarget and a camera, and a Body that records whether the hero is locked. Tests send
 * messages with Tell, advance time with Run or single frames, and measure with DistanceToHero and
 * AssertNear. Angles are in degrees; at yaw 0 the camera stands on the negative Z side of the hero
 * and looks along positive Z.
 */
using Engine.Input;
using Engine.Physics;
using Engine.Rendering;
using KX;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace Client.Tests.Cameras;

/// <summary>The complete follow camera, with a hero in an empty scene.</summary>
public sealed class CameraViewTests : IDisposable
{
    private readonly Transform hero = new GameObject("hero").Transform;
    private readonly CameraView view;
    private readonly Body body;

    public CameraViewTests()
    {
        // The preferences are stored before Init, so that the view starts with them. The distance
        // of 10 is the one to which the camera returns in the tests of freezes.
        PrefsUtil.SetInt("cameraMode", 0);
        PrefsUtil.SetFloat("CAMERA_DISTANCE", 10);
        Facade.instance = new Facade();
        var target = Child("target", hero);
        target.LocalPosition = new Vector3(0, 1.5f, 0);
        var rig = Child("rig", null);
        Child("ShakeTarget", rig);
        Child("eye", rig).GameObject.AddComponent<Camera>();
        var curves = rig.GameObject.AddComponent<CameraData>();
        // Constant curves give the same value for any input, so the results do not depend on the
        // shape of a curve and can be stated as plain numbers.
        curves.threeDYCurve = AnimationCurve.Constant(1);
        curves.dragCameraAngle2Time = curves.scaleCameraDistance2Speed = AnimationCurve.Constant(300);
        curves.scaleSpeed2DecTime = AnimationCurve.Constant(0.1f);
        curves.autoRotateSpeedCurve = AnimationCurve.Constant(3);
        view = rig.GameObject.AddComponent<CameraView>();
        view.Init(target);
        view.Hero = body = new Body(hero);
    }

    public void Dispose()
    {
        PrefsUtil.SetInt("cameraMode", 1);
        Scenes.DestroyAll();
        Facade.End();
    }

    /// <summary>Two messages freeze or redirect the camera. One message, or the destruction of the other target, ends both.</summary>
    [Theory]
    [InlineData("CAMERA_FREEZE", "CAMERA_FREEZE", "CAMERA_UNFREEZE")]
    [InlineData("CAMERA_BITE_START", "CAMERA_BITE_START", "CAMERA_BITE_END")]
    [InlineData("CAMERA_SET_LOOK_AT_TRANSFORM", "CAMERA_FREEZE", "CAMERA_BITE_END")]
    [InlineData("CAMERA_SET_LOOK_AT_TRANSFORM", "CAMERA_BITE_START", "")]
    public void The_camera_follows_the_hero_again_as_soon_as_one_of_two_overlapping_freezes_or_other_targets_ends(string first, string second, string last)
    {
        var other = new GameObject("other");
        other.Transform.Position = new Vector3(100, 0, 0);
        Tell(first, other.Transform);
        Tell(second, other.Transform);
        hero.Position = new Vector3(5, 0, 5);
        GameLoop.RunFrame(0.02);
        // The hero has moved away by 5 in two directions. A camera that still followed would be 10
        // away, so a greater distance shows that it does not.
        Assert.True(DistanceToHero() > 10.1f);
        // An empty message name stands for the other way to end a redirection, the destruction of
        // its target.
        if (last.Length > 0) Tell(last, null);
        else GameObject.Destroy(other);
        // The destruction takes effect in the course of the first frame; the second one lets the
        // camera follow the hero again.
        GameLoop.RunFrame(0.02);
        GameLoop.RunFrame(0.02);
        Assert.Equal(10, DistanceToHero(), 0.01f);
    }

    /// <summary>
    /// Zooming in moves the camera in front of the hero's face. From there, zooming out moves it away in two steps, but only a message restores
    /// the normal view. A position that is requested at the end of the close shot counts.
    /// </summary>
    [Fact]
    public void Zooming_in_enters_the_close_shot_of_the_face_and_zooming_out_twice_leaves_it()
    {
        // Turned by 90 degrees, the hero faces positive X. The close shot is therefore expected at
        // (1.5, 1.7, 0), in front of the face and not behind the hero.
        hero.EulerAngles = new Vector3(0, 90, 0);
        int entered = 0, left = 0;
        view.OnEnterCloseShot += () => entered++;
        // Requests a new position from within the event, as a listener may do. The request must be
        // kept until OUT_NEAR_MODE, after which distance 12 and yaw 90 are expected.
        view.OnLeaveCloseShot += () =>
        {
            left++;
            view.SetCameraPosition(new Vector3(20, 90, 0), 12);
        };
        view.SetCameraPositionImmediately(new Vector3(20, 0, 0), 5);
        GameLoop.RunFrame(0.02);
        view.ScaleCamera(-1);
        Run(1);
        Assert.Equal((1, 0), (entered, left));
        AssertNear(new Vector3(1.5f, 1.7f, 0), view.Transform.Position, 0.1f);

        // Zooming in further has no effect in the close shot: it is not entered twice, and the
        // next step outwards still leads to distance 3.
        view.ScaleCamera(-1);
        view.ScaleCamera(1);
        Run(0.5f);
        Assert.Equal(3, DistanceToHero(), 0.01f);
        view.ScaleCamera(1);
        Run(0.5f);
        Assert.Equal((1, 1), (entered, left));
        Assert.True(DistanceToHero() > 3.5f);
        Tell("OUT_NEAR_MODE", null);
        Run(1);
        // Compares distance and yaw at once: the sum of both deviations must stay below 0.1.
        Assert.Equal((12, 90), (DistanceToHero(), view.yaw), static (a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.1f);
    }

    /// <summary>A camera that moves could end in a wall. A skipped dialogue also cancels the turn.</summary>
    [Fact]
    public void A_dialogue_turns_the_camera_in_place_and_its_end_cancels_the_turn()
    {
        using var lua = new LuaState();
        view.SetCameraPositionImmediately(new Vector3(20, 0, 0), 5);
        GameLoop.RunFrame(0.02);
        var place = view.Transform.Position;
        Tell("ENTER_CLOSE_UP_DIALOG", null);
        // The turn covers 40 degrees in one second, so half a second later the yaw is expected at
        // 20.
        Tell("ADJUST_CAMERA_ROT", lua.DoString("return { duration = 1, angles = 40 }")!.First());
        Run(0.5f);
        AssertNear(place, view.Transform.Position, 0.01f);
        Assert.Equal(20, view.yaw, 1f);
        Tell("EXIT_CLOSE_UP_DIALOG", null);
        // A new dialogue must not resume the cancelled turn, so the yaw stays at 20 for another
        // second.
        Tell("ENTER_CLOSE_UP_DIALOG", null);
        Run(1);
        Assert.Equal(20, view.yaw, 1f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_camera_returns_to_its_rig_when_a_shake_is_stopped_or_the_hero_deactivated(bool isStopped)
    {
        // The camera copies the local position and rotation of ShakeTarget, so moving that object
        // has the effect of a shake.
        var (shaken, camera) = (view.Transform.Find("ShakeTarget")!, view.targetCamera!.Transform);
        (shaken.LocalPosition, shaken.LocalRotation) = (new Vector3(0.2f, 0.3f, 0), Mathx.Euler(0, 0, 10));
        GameLoop.RunFrame(0.02);
        AssertNear(shaken.LocalPosition, camera.LocalPosition, 0.01f);
        if (isStopped) Tell("CAMERA_SHAKE_STOP", null);
        else view.GameObject.SetActive(false);
        // Changes nothing if the shake was stopped by message. In both cases the test leaves
        // ShakeTarget displaced, so it is the view that has to end the offset.
        view.GameObject.SetActive(true);
        GameLoop.RunFrame(0.02);
        Assert.Equal((default, Quaternion.Identity), (camera.LocalPosition, camera.LocalRotation));
    }

    /// <summary>Shakes are left to the code that controls the camera.</summary>
    [Fact]
    public void A_camera_under_external_control_ignores_shakes_and_a_frozen_one_can_be_placed_by_scripts()
    {
        var message = new Message("CAMERA_SHAKE", "boom");
        // While control is taken, the message stays unhandled and another receiver can act on it.
        // The same message is sent again afterwards, so its flag can only have been set by the
        // second call.
        using (view.TakeControl()) view.OnMessage(message);
        Assert.False(message.handled);
        view.OnMessage(message);
        Assert.True(message.handled);

        using var lua = new LuaState();
        GameLoop.RunFrame(0.02);
        Tell("CAMERA_FREEZE", null);
        // Places the frozen camera freely, without regard to the hero or the distance.
        Tell("CAMERA_SET_FREEZE", lua.DoString("return { angle = { 10, 20, 30 }, pos = { 1, 2, 3 } }")!.First());
        GameLoop.RunFrame(0.02);
        AssertNear(new Vector3(10, 20, 30), view.Transform.EulerAngles, 0.1f);
        AssertNear(new Vector3(1, 2, 3), view.Transform.Position, 0.01f);
    }

    /// <summary>A position behind the camera is projected to the opposite side of the screen, and upside down.</summary>
    [Fact]
    public void The_camera_turns_on_request_to_an_opponent_behind_it()
    {
        using var lua = new LuaState();
        // At yaw 0 the camera looks along positive Z, so the opponent at Z -20 is almost exactly
        // behind it.
        view.SetCameraPositionImmediately(new Vector3(20, 0, 0), 10);
        GameLoop.RunFrame(0.02);
        Tell("CAMERA_AUTO_ROTATE", lua.DoString("return { targetPosX = 1, targetPosZ = -20 }")!.First());
        Run(6);
        // After half a turn the forward direction has a negative Z. The pitch of 20 degrees alone
        // reduces it from -1 to -0.94, and the range leaves room for that.
        Assert.InRange(view.Transform.Forward.Z, -1, -0.8f);
    }

    [Fact]
    public void Slow_motion_ends_after_its_duration_or_when_the_camera_is_destroyed()
    {
        using var lua = new LuaState();
        var slow = (LuaTable)lua.DoString("return { duration = 0.1, timeScale = 0.5, angle = 30, position = { 0, 0, 5, 0 } }")!.First()!;
        Tell("TIME_SCALE_MODE", slow);
        // Time scale and lock change while the message is handled, before any frame.
        Assert.Equal((0.5f, true), (Time.TimeScale, body.IsLocked));
        // These frames last 0.24 seconds, or 0.12 at half speed, so the duration of 0.1 is over by
        // either clock.
        for (int i = 0; i < 12; i++) GameLoop.RunFrame(0.02);
        Assert.Equal((1, false), (Time.TimeScale, body.IsLocked));
        // An angle of 30 in the table turns the view to -30 degrees, which is 330 in the range
        // from 0 to 360.
        Assert.Equal(330, Mathx.ToEuler(view.Aim.targetRotation).Y, 0.1f);

        // A duration of 0 must not slow the time at all, as there would be no end to wait for.
        Tell("TIME_SCALE_MODE", lua.DoString("return { duration = 0, timeScale = 0.5 }")!.First());
        Assert.Equal(1, Time.TimeScale);
        Tell("TIME_SCALE_MODE", slow);
        // Time scale and lock do not belong to the camera's object and would outlast it, so the
        // view has to restore both when it is destroyed.
        GameObject.Destroy(view.GameObject);
        GameLoop.RunFrame(0.02);
        Assert.Equal((1, false), (Time.TimeScale, body.IsLocked));
    }

    /// <summary>The camera moves in front of a wall at once, and back slowly.</summary>
    [Fact]
    public void A_wall_behind_the_hero_moves_the_camera_closer()
    {
        view.SetCameraPositionImmediately(default, 6);
        // The wall is 1 thick, so its surface is at -3.2. The camera keeps 0.2 away from it and
        // ends up 3 behind the hero.
        var wall = AddWall(-3.7f);
        GameLoop.RunFrame(0.02);
        Assert.Equal(3, DistanceToHero(), 0.02f);
        wall.SetActive(false);
        GameLoop.RunFrame(0.02);
        // One frame after the wall is gone, the camera has moved back a little but is still far
        // from 6.
        Assert.InRange(DistanceToHero(), 3.1f, 4);
        Run(2);
        Assert.Equal(6, DistanceToHero(), 0.02f);
    }

    /// <summary>After a leap, the hero can be nearer to a wall than the collision radius of the camera.</summary>
    /// <param name="wall">Z of the wall's centre. Its surface is 0.5 nearer to the hero.</param>
    [Theory]
    [InlineData(-1)]
    [InlineData(-0.6f)]
    public void Without_space_behind_the_hero_the_camera_moves_in_front_of_the_hero_and_keeps_looking_forward(float wall)
    {
        view.SetCameraPositionImmediately(default, 6);
        AddWall(wall);
        GameLoop.RunFrame(0.02);
        // With surfaces at -0.5 and -0.1 there is too little room behind the hero in both cases,
        // so the camera changes to 0.8 in front.
        AssertNear(new Vector3(0, 1.5f, 0.8f), view.Transform.Position, 0.02f);
        // The surface of this second wall is at 0.6. Less the distance of 0.2, the camera can only
        // be 0.4 in front of the hero.
        AddWall(1.1f);
        GameLoop.RunFrame(0.02);
        AssertNear(new Vector3(0, 1.5f, 0.4f), view.Transform.Position, 0.02f);
        // From in front, a camera that aimed at the hero would look backwards, so the direction is
        // checked on its own.
        AssertNear(Vector3.UnitZ, view.Transform.Forward, 0.01f);
    }

    [Fact]
    public void An_object_that_the_hero_stands_in_does_not_move_the_camera()
    {
        view.SetCameraPositionImmediately(default, 6);
        // This wall reaches from -0.5 to 0.5 and thus encloses the point that the camera looks at.
        AddWall(0);
        GameLoop.RunFrame(0.02);
        Assert.Equal(6, DistanceToHero(), 0.02f);
    }

    /// <summary>Where the ground rises behind the hero, the camera looks down over it from the same distance.</summary>
    [Fact]
    public void The_camera_rises_above_a_hill_behind_the_hero_and_keeps_its_distance()
    {
        view.SetCameraPositionImmediately(default, 6);
        var hill = new GameObject("hill") { Layer = LayerDefine.LAYER_GROUND };
        hill.AddComponent<BoxCollider>().Size = new Vector3(20, 1, 20);
        // The tilt of 25 degrees raises the ground behind the hero by 0.47 per unit, or about 2.8
        // at a distance of 6. A camera left at a height of 1.5 would be inside the hill.
        hill.Transform.SetPositionAndRotation(new Vector3(0, -0.5f, 0), Mathx.Euler(25, 0, 0));
        Run(3);
        Assert.Equal(6, DistanceToHero(), 0.05f);
        Assert.InRange(view.Transform.Position.Y, 3, 4.5f);
    }

    /// <summary>The camera shifts sideways, and returns at the end of the wall. In a narrow window, the hero must stay in the image.</summary>
    [Theory]
    [InlineData(1.78f, 1.6f)]
    [InlineData(0.5f, 0.69f)]
    public void The_camera_moves_away_from_a_wall_beside_the_hero(float aspect, float shift)
    {
        view.targetCamera!.Aspect = aspect;
        view.SetCameraPositionImmediately(default, 6);
        var wall = new GameObject("wall") { Layer = LayerDefine.LYAER_STATIC_NOT_PASS_WALL };
        wall.AddComponent<BoxCollider>().Size = new Vector3(1, 10, 10);
        // The wall is 1 wide, so its near side is 0.7 to the right of the hero, and the camera has
        // to shift to negative X.
        wall.Transform.Position = new Vector3(1.2f, 0, 0);
        Run(3);
        AssertNear(new Vector3(-shift, 1.5f, -6), view.Transform.Position, 0.05f);
        wall.SetActive(false);
        Run(3);
        AssertNear(new Vector3(0, 1.5f, -6), view.Transform.Position, 0.05f);
    }

    /// <summary>The drag pad turns the camera by 180 degrees a second, and rolls it meanwhile.</summary>
    [Theory]
    [InlineData(30)]
    [InlineData(60)]
    public void While_the_hero_flies_dragging_turns_the_camera_equally_fast_at_any_frame_rate(int framesPerSecond)
    {
        body.isFly = true;
        // The roll depends on the duration of the previous frame.
        GameLoop.RunFrame(1.0 / framesPerSecond);
        for (int i = 0; i < framesPerSecond / 2; i++)
        {
            // Each message carries the share of one frame: 6 degrees at 30 frames per second, 3 at
            // 60. Half a second adds up to 90 either way. The pad sends nothing while another drag
            // is going on.
            if (!view.IsCameraDragging()) Tell("ON_FLY_ROTATE", new Vector2(180f / framesPerSecond, 0));
            GameLoop.RunFrame(1.0 / framesPerSecond);
        }

        Assert.Equal(90, view.yaw, 1f);
        Assert.Equal(4.8f, view.Transform.EulerAngles.Z, 0.1f);
    }

    [Theory]
    [InlineData(30)]
    [InlineData(60)]
    public void Tilting_an_upright_device_turns_the_camera_equally_fast_at_any_frame_rate(int framesPerSecond)
    {
        (Sensors.HasAccelerometer, Sensors.Acceleration) = (true, new Vector3(0.5f, 0, 0));
        (view.Values.gameViewMode, view.Values.accelerationSpeed, view.Values.accelerationMax) = (1001, 4, 1);
        // One second passes at either rate, so the yaw must be the same 30 degrees.
        for (int i = 0; i < framesPerSecond; i++) GameLoop.RunFrame(1.0 / framesPerSecond);
        // The sensor is static state and is switched off before the check, so that a failure does
        // not leave it on for other tests.
        Sensors.HasAccelerometer = false;
        Assert.Equal(30, view.yaw, 1f);
    }

    /// <summary>The hero turns by 45 degrees a second.</summary>
    [Theory]
    [InlineData(30, false)]
    [InlineData(60, false)]
    [InlineData(60, true)]
    public void A_camera_that_was_turned_on_a_path_keeps_its_angle_until_the_hero_turns(int framesPerSecond, bool byScript)
    {
        // LuaManager needs this object as its home, and the view reads the setting for automatic
        // rotation from the Lua table kx.
        _ = new GameObject(StartUp.gameMgrName);
        Facade.instance!.AddManager(typeof(LuaManager));
        Facade.GetManager<LuaManager>().DoString("kx = { settings = { cameraAutoRotate = true } }");
        Tell("CAMERA_NAVI_ROTATE", null);
        // The process may be younger than the delay, which starts at 0.
        view.Values.dragDelayTime = -1;
        // Both ways lead to a yaw of 50: a script sets it directly, while a drag by 100 counts
        // half a degree per unit.
        if (byScript) view.SetCameraPosition(new Vector3(0, 50, 0), 5);
        else view.OnDragCamera(100, 0);
        // For two seconds the hero does not turn, and the camera must not swing back behind it.
        for (int i = 0; i < framesPerSecond * 2; i++) GameLoop.RunFrame(1.0 / framesPerSecond);
        Assert.Equal(50, view.yaw, 0.5f);
        for (int i = 0; i < framesPerSecond * 4; i++)
        {
            hero.EulerAngles += new Vector3(0, 45f / framesPerSecond, 0);
            GameLoop.RunFrame(1.0 / framesPerSecond);
        }

        // The hero has turned by 180 degrees in four seconds. The camera follows with a delay, so
        // it only has to be well past 50 and not beyond the hero.
        Assert.InRange(view.yaw, 100, 180);
    }

    /// <summary>The hero moves from below one roof to below another one.</summary>
    [Fact]
    public void A_roof_is_hidden_only_while_the_hero_is_below_it()
    {
        // Each roof is 12 wide, so they cover X from -6 to 6 and from 14 to 26. The hero stands
        // below the first, then the second, then at 40 below neither.
        var (near, far) = (Roof(0), Roof(20));
        Run(1.1f);
        // A hidden roof still casts its shadow, so the light below it does not change.
        Assert.Equal((ShadowCasting.ShadowsOnly, ShadowCasting.On), (near.ShadowCasting, far.ShadowCasting));
        hero.Position = new Vector3(20, 0, 0);
        Run(1.1f);
        Assert.Equal((ShadowCasting.On, ShadowCasting.ShadowsOnly), (near.ShadowCasting, far.ShadowCasting));
        hero.Position = new Vector3(40, 0, 0);
        Run(1.1f);
        Assert.Equal((ShadowCasting.On, ShadowCasting.On), (near.ShadowCasting, far.ShadowCasting));

        hero.Position = default;
        Run(1.1f);
        Assert.Equal(ShadowCasting.ShadowsOnly, near.ShadowCasting);
        // The roof must be visible again as soon as control is taken, without a frame in between.
        // The same holds when the view is destroyed below.
        using (view.TakeControl()) Assert.Equal(ShadowCasting.On, near.ShadowCasting);
        Run(1.1f);
        Assert.Equal(ShadowCasting.ShadowsOnly, near.ShadowCasting);
        EngineObject.DestroyNow(view.GameObject);
        Assert.Equal(ShadowCasting.On, near.ShadowCasting);
    }

    /// <summary>After any input and messages, and the end of all temporary states: time runs normally, and the hero can move.</summary>
    [Fact]
    public void After_ten_thousand_random_frames_the_camera_shows_the_hero()
    {
        using var lua = new LuaState();
        // The fixed seed repeats the same sequence in every run, so a failure can be reproduced.
        var chance = new Random(7);
        // Any message can get any of these bodies, so most handlers also meet null, wrong types
        // and tables without the fields they look for. The Lua chunk returns several tables, and
        // each becomes an entry of its own.
        object?[] bodies =
        [
            null, hero, true, 1, 1.5, "0", "shake",
            .. lua.DoString("""
                return { duration = 0.2, fov = 30 }, { immediate = true, distance = 3 }, { angle = { 70, 200, 0 }, pos = { 50, 2, 3 } }, { defaultDis = true },
                  { targetPosX = 9, targetPosZ = 3 }, { cameraData = { id = 1001, FOV = 50, defaultDistance = 5 } }, { cameraData = { id = 1003 }, isMoveTo = true }
                """)!,
        ];
        var loans = new List<IDisposable>();
        for (int i = 0; i < 10_000; i++)
        {
            hero.Position += new Vector3(chance.NextSingle(), chance.NextSingle() - 0.5f, chance.NextSingle()) * 0.1f;
            if (chance.Next(3) == 0) view.OnDragCameraStart();
            view.OnDragCamera(chance.Next(-300, 300), chance.Next(-300, 300));
            if (chance.Next(3) == 0) view.OnDragCameraEnd();
            if (chance.Next(5) == 0) view.ScaleCamera(chance.Next(-5, 5));
            if (chance.Next(8) == 0) Tell(view.messages[chance.Next(view.messages.Length)], bodies[chance.Next(bodies.Length)]);
            if (chance.Next(40) == 0) view.GameObject.SetActive(true);
            if (chance.Next(80) == 0) loans.Add(view.TakeControl());
            // The more loans are open, the likelier one ends: the chance is 1 in 40 with one loan
            // and 1 in 2 with twenty. They end in random order, so control must not depend on the
            // last one being returned first.
            if (loans.Count > chance.Next(40)) GiveBack(chance.Next(loans.Count));
            GameLoop.RunFrame(chance.NextSingle() * 0.05);
        }

        view.GameObject.SetActive(true);
        while (loans.Count > 0) GiveBack(0);
        // Ends the states that would otherwise last until their message arrives. A new state of
        // this kind needs its ending message here.
        foreach (string end in new[] { "CAMERA_BITE_END", "EXIT_CLOSE_UP_DIALOG", "ON_FLY_END", "EXIT_FLY_BOOST_MOVE", "OUT_NEAR_MODE" }) Tell(end, null);
        Run(6);
        // Viewport coordinates run from 0 to 1 across the image, with the distance from the camera
        // in Z. The point is 1 above the hero's position, so it lies on the body and not at the
        // feet.
        var seen = view.targetCamera!.WorldToViewportPoint(hero.Position + Vector3.UnitY);
        Assert.InRange(seen.X, 0.3f, 0.7f);
        Assert.InRange(seen.Y, 0.1f, 0.9f);
        Assert.InRange(seen.Z, 1, 20);
        Assert.Equal((1, false), (Time.TimeScale, body.IsLocked));

        void GiveBack(int loan)
        {
            loans[loan].Dispose();
            loans.RemoveAt(loan);
        }
    }

    /// <summary>Adds a wall that is 1 thick, across the camera's direction.</summary>
    private static GameObject AddWall(float z)
    {
        var wall = new GameObject("wall") { Layer = LayerDefine.LAYER_GROUND };
        wall.AddComponent<BoxCollider>().Size = new Vector3(10, 10, 1);
        wall.Transform.Position = new Vector3(0, 0, z);
        return wall;
    }

    /// <summary>
    /// The layer, the tag and the hide list together make an object a roof that the view can hide.
    /// The list names the roof itself, and the returned renderer shows its state.
    /// </summary>
    private static Renderer Roof(float x)
    {
        var roof = new GameObject("roof") { Layer = LayerDefine.LAYER_OCCLUDER, Tag = "HideObj" };
        roof.Transform.Position = new Vector3(x, 4, 0);
        roof.AddComponent<BoxCollider>().Size = new Vector3(12, 0.2f, 12);
        roof.AddComponent<NeedHideObjList>().hideList = [roof];
        return roof.AddComponent<MeshRenderer>();
    }

    private static void Run(float seconds)
    {
        // The sum of the steps is rounded, so one frame more than expected can run. Callers allow
        // for that with their tolerances.
        for (float time = 0; time < seconds; time += 0.02f) GameLoop.RunFrame(0.02);
    }

    private static void AssertNear(Vector3 expected, Vector3 actual, float tolerance) => Assert.Equal(0, Vector3.Distance(expected, actual), tolerance);

    /// <summary>
    /// Measures from the target, 1.5 above the hero, because the camera's distance is counted from
    /// there.
    /// </summary>
    private float DistanceToHero() => Vector3.Distance(view.Transform.Position, hero.Position + new Vector3(0, 1.5f, 0));

    /// <summary>
    /// Calls the view directly instead of sending through the Facade, so the message has been dealt
    /// with when this returns.
    /// </summary>
    private void Tell(string name, object? body) => view.OnMessage(new Message(name, body));

    private static Transform Child(string name, Transform? parent)
    {
        var child = new GameObject(name).Transform;
        child.SetParent(parent);
        return child;
    }

    /// <summary>
    /// A hero without scripts or input. It reports no stick movement and never forbids the
    /// automatic rotation, so these do not hold back the camera, and it makes the lock visible to
    /// the tests.
    /// </summary>
    private sealed class Body(Transform agent) : IHero
    {
        public bool IsLocked { get; private set; }

        public Transform? positionAgent => agent;

        public bool forbidCameraAutoRotate => false;

        public bool isFly { get; set; }

        public bool StickInputing() => false;

        public void LockMove(bool locked) => IsLocked = locked;

        public void ResetRotateStartCamera()
        {
        }

        public T? CallLua<T>(string function, params ReadOnlySpan<LuaValue> arguments) => default;

        public bool IsAutoFly() => isFly;

        public bool IsInGyroFly() => false;

        public bool IsInForwardFly() => false;

        public Vector2 TurnOf(Vector3 acceleration) => default;
    }
}
