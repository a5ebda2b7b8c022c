/*
 * Starts the packaged sample game at its login scene and drives it with Lua scripts, to check the
 * vaults and the change from one scene to another. The constructor puts the package in use before
 * GlobalGenerator starts the game, then waits for the login scene. Tests open scenes with
 * PackedGame.Open and run frames until a condition holds. Ask runs a script and returns its first
 * result; scripts leave globals such as `covered` and `failure` for later scripts to read.
 */
using System.Runtime.InteropServices;
using Engine.Assets;
using Engine.Navigation;
using Engine.Rendering;
using KX;
using KX.Core;
using KX.Manager;

namespace Client.Tests.World;

/// <summary>Plays scenes of the sample game, above all the vaults, as they are packaged for players.</summary>
[Collection(typeof(PackedGames))]
public sealed class VaultTests : IDisposable
{
    private readonly TemporaryGame game = new(hasManagerObject: false);
    /// <summary>
    /// Kept because one test lowers this static value. Dispose puts it back, even if that test
    /// fails halfway.
    /// </summary>
    private readonly double loadTime = AssetStore.LoadTimePerFrame;

    public VaultTests(PackedGame packed)
    {
        packed.Use();
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.True(TemporaryGame.RunUntil(() => Scenes.Get("login") is { IsLoaded: true }));
    }

    public void Dispose()
    {
        AssetStore.LoadTimePerFrame = loadTime;
        game.Dispose();
    }

    [Fact]
    public void All_vault_rooms_are_reachable_and_baked_light_is_continuous_at_their_doorways()
    {
        PackedGame.Open("vaults");
        // The pattern matches only a floating-point 1, so the script function must not return an
        // integer.
        Assert.True(TemporaryGame.RunUntil(static () => AppFacade.luaManager.DoString("return require('scene.scenes').progress()")![0] is 1.0));
        var pieces = GameObject.Find("DungeonLoader")!.Transform;
        List<RoomInfo> rooms = [];
        pieces.GameObject.GetComponentsInChildren(rooms);
        Assert.Equal(6, rooms.Count);

        var hero = HeroTransforms.Agent!;
        // The paths start at the hero's position, so he must have reached the floor first.
        Assert.True(TemporaryGame.RunUntil(() => MathF.Abs(hero.Position.Y) < 0.05f));
        var path = new NavigationPath();
        foreach (var room in rooms)
        {
            // Goes from the room's position towards lower x and z: a width of 5 and a height of 4
            // give a point 8 and 6 away.
            var corner = room.Transform.Position - (new Vector3(room.width - 1, 0, room.height - 1) * 2);
            Assert.True(NavigationWorld.FindPath(hero.Position, corner, path) && path.Status == PathStatus.Complete, $"There is no way to {room.Name}.");
            // Some corners have a fire.
            Assert.True(Vector3.Distance(corner, path.Corners[^1]) < 1.6f);
        }

        // Rooms and corridors have vertices at the same positions in the corners of each doorway.
        var thresholds = FindLight(pieces).GroupBy(static spot => spot.Place).Where(static spots => spots.DistinctBy(static spot => spot.Piece).Count() > 1).ToArray();
        // Without this minimum, a search that finds no doorways at all would pass the check below.
        Assert.True(thresholds.Length >= 20);
        Assert.All(thresholds, static spots => Assert.True(spots.Max(static spot => spot.Light) - spots.Min(static spot => spot.Light) < 0.01f));
    }

    /// <summary>
    /// Script functions. "steer" moves the hero on the tilting slab, so that the ball rolls slowly towards the hollow. "read" moves him to the
    /// chest, and returns the key prompt there.
    /// </summary>
    private const string Steps = """
        local balance_puzzle, actor, hero, interactions = require "game.balance_puzzle", require "game.actor", require "game.hero", require "game.interactions"
        local slab, last = actor.all[-40].entity
        local middle, hollow = slab.positionAgent.Position, slab.positionAgent:Find("Hollow").LocalPosition
        function steer()
          local ball = slab:GetCurrentBallPosition()
          local way = ball - (last or ball)
          last = ball
          local x, z = (hollow.X - ball.X) * 1.2 - way.X * 40, (hollow.Z - ball.Z) * 1.2 - way.Z * 40
          local most = math.max(1, math.sqrt(x * x + z * z) / 1.8)
          hero.body:teleport { x = middle.X + x / most, y = middle.Y + 0.5, z = middle.Z + z / most, yaw = 0 }
        end
        function read()
          local chest = GameObject.Find("Chest").Transform
          local at = chest.Position + chest.Forward
          hero.body:teleport { x = at.X, y = at.Y + 0.1, z = at.Z, yaw = 0 }
          return interactions.text
        end
        """;

    [Fact]
    public void A_ball_that_rolls_into_its_hollow_unlocks_the_chest()
    {
        PackedGame.Open("vaults");
        Assert.True(TemporaryGame.RunUntil(static () => Ask("return require('scene.scenes').isReady and require('game.hero').body ~= nil") is true));
        // Looks up the slab and its hollow once, so the scene must be ready. steer puts the hero
        // off the middle of the slab by 1.2 times the ball's way to the hollow, less 40 times its
        // last move as a brake, but by no more than 1.8. With 3 to go and the ball at rest, 3.6 is
        // divided by 3.6 / 1.8 = 2.
        Ask(Steps);
        // Each check calls read, so the hero is put in front of the chest again until the prompt
        // appears.
        Assert.True(TemporaryGame.RunUntil(static () => Ask("return read()") is string text && text.Contains("locked")));
        // Each check steers once, so the brake in the script is based on the ball's move since the
        // check before.
        Assert.True(TemporaryGame.RunUntil(static () => Ask("steer() return require('game.actor').all[-40].entity.positionAgent:Find('Hollow/Glow').GameObject.ActiveSelf") is true));
        Assert.True(TemporaryGame.RunUntil(static () => Ask("return read()") is "Open the chest"));
    }

    [Fact]
    public void A_new_scene_finds_its_own_main_camera_and_not_that_of_the_old_one()
    {
        Assert.True(TemporaryGame.RunUntil(PackedGame.IsSceneReady));
        PackedGame.Open("world");
        Assert.True(TemporaryGame.RunUntil(PackedGame.IsSceneReady));
        // Wrapped only now that "world" is ready, so `covered` holds the camera that is found when
        // "login" starts. The lookup comes after the real start function, as a view would see it.
        AppFacade.luaManager.DoString("""
            local adapter = require("scene.scenes").adapter
            local start = adapter.start
            function adapter.start(view)
              start(view)
              covered = GameObject.FindWithTag "MainCamera"
            end
            """);
        PackedGame.Open("login");
        // "world" must be gone as well: until then its camera is alive too, and a wrong result
        // would go unnoticed.
        Assert.True(TemporaryGame.RunUntil(static () => PackedGame.IsSceneReady() && Scenes.Get("world") is null));
        Assert.Equal([true], AppFacade.luaManager.DoString("return alive(covered)"));
    }

    [Fact]
    public void A_scene_left_during_its_activation_does_not_unload_the_land_around_the_next_one()
    {
        PackedGame.Open("vaults");
        Assert.True(TemporaryGame.RunUntil(PackedGame.IsSceneReady));
        // With little loading time per frame, "login" can be caught after it is loaded but before
        // it is ready. The wait below therefore asks for IsLoaded and not for IsSceneReady.
        AssetStore.LoadTimePerFrame = 0.01;
        PackedGame.Open("login");
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("login") is { IsLoaded: true }));
        PackedGame.Open("world");
        AssetStore.LoadTimePerFrame = loadTime;
        Assert.True(TemporaryGame.RunUntil(PackedGame.IsSceneReady));
        // "login" must be gone, but its end must not take away "valley", which "world" needs
        // around it.
        Assert.Equal(["valley", "world"], Scenes.Loaded.Select(static scene => scene.Name).Where(static name => name is "valley" or "world" or "login").Order());
    }

    [Fact]
    public void A_scene_that_interrupts_the_loading_of_another_is_loaded_with_the_land_around_it()
    {
        Assert.True(TemporaryGame.RunUntil(PackedGame.IsSceneReady));
        // Notes the scene at each event. The global is cleared right before the next scene is
        // opened, so an earlier event from "mirror" does not count.
        Ask("require('scene.scenes').covered:Add(function() covered = require('scene.scenes').name end)");
        // Interrupts "mirror" after 0 to 5 frames. The game begins in "login", and the targets
        // take turns, so the next scene is never the one that was shown before.
        for (int frames = 0; frames < 6; frames++)
        {
            string next = frames % 2 == 0 ? "world" : "login";
            PackedGame.Open("mirror");
            for (int i = 0; i < frames; i++) GameLoop.RunFrame(0.016);
            Ask("covered = nil");
            PackedGame.Open(next);
            Assert.True(TemporaryGame.RunUntil(PackedGame.IsSceneReady));
            Assert.Equal((next, true), (Ask("return covered"), Scenes.Get("valley") is { IsLoaded: true }));
        }
    }

    /// <summary>In the last case, the title scene is still loaded: the interrupted scene would have replaced it only when ready.</summary>
    [Theory]
    [InlineData("world", "world")]
    [InlineData("vaults", "vaults")]
    [InlineData("world", "login")]
    public void A_scene_that_is_opened_again_while_it_or_its_successor_loads_becomes_ready_and_active(string interrupted, string name)
    {
        Assert.True(TemporaryGame.RunUntil(PackedGame.IsSceneReady));
        // Keeps the reason in a global, so that the wait below ends at a failure and the check can
        // show the reason.
        Ask("require('scene.scenes').failed:Add(function(name, reason) failure = reason end)");
        for (int frames = 0; frames < 5; frames++)
        {
            PackedGame.Open(interrupted);
            for (int i = 0; i < frames; i++) GameLoop.RunFrame(0.016);
            PackedGame.Open(name);
            Assert.True(TemporaryGame.RunUntil(() => PackedGame.IsSceneReady() || Ask("return failure") is not null), $"{name} never got ready when it was opened again after {frames} frames.");
            // Gives leftover work of the interrupted load time to do damage before the checks.
            for (int i = 0; i < 10; i++) GameLoop.RunFrame(0.016);
            // The frame count is compared with itself only to appear in the message when the check
            // fails.
            Assert.Equal((frames, null, name), (frames, Ask("return failure"), Scenes.Active.Name));
            Assert.Single(Scenes.Loaded, scene => scene.Name is "login" or "world" or "vaults");
        }
    }

    /// <summary>Returns the baked brightness at all vertices on the ground, with their positions in centimetres.</summary>
    private static IEnumerable<(Transform Piece, (int, int, int) Place, float Light)> FindLight(Transform pieces)
    {
        for (int i = 0; i < pieces.ChildCount; i++)
        {
            var renderer = pieces.GetChild(i).GetComponent<MeshRenderer>()!;
            var mesh = renderer.Mesh!;
            var map = LightMap.All[renderer.LightMapIndex].Color!;
            var placement = renderer.LightMapPlacement;
            for (int vertex = 0; vertex < mesh.VertexCount; vertex++)
            {
                var place = renderer.Transform.TransformPoint(mesh.Vertices[vertex]);
                // Skips vertices above the ground, such as those of walls.
                if (place.Y > 0.001f) continue;
                // Scales the second set of texture coordinates to pixels: 0.5 with a placement of
                // 0.25 on a map 1024 wide gives column 128.
                var at = mesh.GetUvs(1)[vertex] * new Vector2(placement.X * map.Width, placement.Y * map.Height);
                int pixel = ((int)at.Y * map.Width) + (int)at.X;
                // Rounding gives vertices of two pieces the same key despite tiny differences in
                // their positions. A pixel has four 16-bit floats, and the first of them stands
                // for its brightness.
                yield return (renderer.Transform, ((int)MathF.Round(place.X * 100), (int)MathF.Round(place.Y * 100), (int)MathF.Round(place.Z * 100)), (float)MemoryMarshal.Cast<byte, Half>(map.Data)[pixel * 4]);
            }
        }
    }

    /// <summary>
    /// Null means that the script returned nothing or nil; the tests rely on this to see that
    /// `failure` is not set.
    /// </summary>
    private static object? Ask(string script) => AppFacade.luaManager.DoString(script)!.FirstOrDefault();
}
