/*
 * Checks that CutsceneManager borrows the camera and sky for a cutscene and gives them back, and
 * that cutscene actors are found by id and removed at the end. The constructor builds a rig whose
 * child holds the camera: tests read position from the rig's CameraView, but field of view and
 * culling mask from the child. Facade, WorldCamera.Current and RenderSettings.Current are static,
 * so Dispose resets them after each test.
 */
using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Game;
using KX.Manager;

namespace Client.Tests.Cameras;

public sealed class CutsceneTests : IDisposable
{
    private readonly CutsceneManager scenes = new();
    private readonly CameraView view;
    private readonly Camera camera;

    public CutsceneTests()
    {
        Facade.instance = new Facade();
        var rig = new GameObject("rig");
        var eye = new GameObject("eye").Transform;
        eye.SetParent(rig.Transform);
        WorldCamera.Current = camera = eye.GameObject.AddComponent<Camera>();
        view = rig.AddComponent<CameraView>();
        view.Init(new GameObject("hero").Transform);
        // Set after Init, so this is the position a cutscene finds and must restore, whatever Init
        // did to the rig.
        rig.Transform.Position = new Vector3(1, 2, 3);
    }

    public void Dispose()
    {
        WorldCamera.Current = null;
        RenderSettings.Current = new RenderSettings();
        Scenes.DestroyAll();
        Facade.End();
    }

    /// <summary>The cutscene starts twice, moves the camera, hides players and changes the sky.</summary>
    [Fact]
    public void The_end_of_a_cutscene_restores_camera_and_sky()
    {
        RenderSettings.Current = UnderSky();
        var before = (view.Transform.Position, camera.FieldOfView, camera.CullingMask, RenderSettings.Current.Sky);
        scenes.cameraMode = CutsceneCameraMode.PRESET;
        scenes.StartCutscene("dawn");
        scenes.MoveCamera([9, 9, 9], [0, 90, 0], 20);
        scenes.HideAllPlayers(null);
        RenderSettings.Current.Sky = null;
        // The second start comes after camera and sky have changed. If it saved the state again,
        // the end would restore position (9, 9, 9), field of view 20 and no sky.
        scenes.StartCutscene("dawn");
        Assert.Equal((false, 20f), (view.Enabled, camera.FieldOfView));
        scenes.cameraMode = CutsceneCameraMode.PLAYER;
        scenes.EndCutscene("dawn");
        // The culling mask is compared too, so the hiding of players must also be undone.
        Assert.Equal(before, (view.Transform.Position, camera.FieldOfView, camera.CullingMask, RenderSettings.Current.Sky));
        Assert.True(view.Enabled);
        // With the cutscene over and the mode back at PLAYER, the same call must leave the rig
        // where it is.
        scenes.MoveCamera([9, 9, 9], [0, 90, 0], 20);
        Assert.Equal(before.Position, view.Transform.Position);
    }

    /// <summary>The change of scene also replaces the hero, and with it the camera.</summary>
    [Fact]
    public void A_cutscene_continues_with_the_camera_and_sky_of_a_newly_loaded_scene()
    {
        var there = UnderSky();
        var sky = there.Sky;
        scenes.cameraMode = CutsceneCameraMode.PRESET;
        scenes.StartCutscene("dawn");
        RenderSettings.Current = there;
        // Destroyed at once, so the camera the cutscene started with is gone before its
        // replacement exists.
        EngineObject.DestroyNow(view.GameObject);
        var rig = new GameObject("rig");
        var eye = new GameObject("eye").Transform;
        eye.SetParent(rig.Transform);
        WorldCamera.Current = eye.GameObject.AddComponent<Camera>();
        rig.AddComponent<CameraView>().Init(new GameObject("hero").Transform);
        scenes.MoveCamera([9, 9, 9], [0, 90, 0], 20);
        // The new rig was created after the start, so the manager has to pick it up during the
        // cutscene.
        Assert.Equal(new Vector3(9), rig.Transform.Position);
        scenes.EndCutscene("dawn");
        // The end must not overwrite the new scene's sky with the one saved from the old scene.
        Assert.Same(sky, there.Sky);
        Assert.True(rig.GetComponent<CameraView>()!.Enabled);
    }

    [Fact]
    public void Cutscene_actors_are_moved_by_their_id_and_destroyed_when_the_cutscene_ends()
    {
        var template = new GameObject("lamp");
        // Without a running cutscene no actor is created and the result is null.
        Assert.Null(scenes.LoadModel(3, template, [0, 0, 0], [0, 0, 0], [1, 1, 1]));
        scenes.StartCutscene("dawn");
        var lamp = scenes.LoadModel(3, template, [1, 2, 3], [0, 0, 0], [1, 1, 1])!;
        // The result is the position before the move. From (1, 2, 3) to (5, 0, 3) the horizontal
        // direction is +X, so the actor faces 90 degrees; the drop in height does not tilt that
        // yaw.
        Assert.Equal([1, 2, 3], scenes.MoveModelStart(3, [5, 0, 3]));
        Assert.Equal(90, lamp.EulerAngles.Y, 0.01f);
        // An id without an actor yields the zero position.
        Assert.Equal([0, 0, 0], scenes.GetCurrentPos(4));
        scenes.EndCutscene("dawn");
        // The destruction is checked after a frame has run. The C# reference is still set then,
        // and the assertion relies on a destroyed object converting to false.
        GameLoop.RunFrame(0.02);
        Assert.False(lamp);
    }

    [Fact]
    public void A_cutscene_finds_actors_by_id_whether_preloaded_or_added_later()
    {
        var preloaded = new CutsceneActors("preloaded", default);
        var actors = new CutsceneActors("dawn", default);
        foreach (var (id, owner) in new[] { (1, preloaded), (2, actors) })
        {
            var actor = new GameObject("actor");
            actor.Transform.SetParent(owner.Root.Transform);
            owner.Add(id, new ModelInfo(actor, null));
            // Id 1 exists just in the preloaded set and id 2 just in the cutscene's own, so the
            // lookup has to cover both.
            Assert.Same(actor.Transform, actors.Adopt(id, preloaded, null));
        }
    }

    private static RenderSettings UnderSky() => new() { Sky = new Material(Shader.Find("Engine/Lit")) };
}
