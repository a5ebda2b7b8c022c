/*
 * Checks how DisplayController turns input into rotation and zoom, and how ShakeHelper answers
 * camera messages. The constructor registers an InputManager with the static Facade, and the first
 * test raises drags and zooms through that manager instead of calling the controller. Both the
 * facade and the created scene objects outlive a test unless Dispose clears them.
 */
using Engine.Animation;
using Engine.Rendering;
using KX.Core;
using KX.Game;
using KX.Manager;
using Scripting;

namespace Client.Tests.Cameras;

/// <summary>The components of scenes that display a character.</summary>
public sealed class CharacterPreviewTests : IDisposable
{
    private readonly LuaState lua = new();
    /// <summary>
    /// This camera is never passed to the controller; the main tag is what marks it as the one to
    /// zoom.
    /// </summary>
    private readonly Camera eye = new GameObject("eye") { Tag = Camera.MainTag }.AddComponent<Camera>();

    public CharacterPreviewTests()
    {
        Facade.instance = new Facade();
        Facade.instance.AddManager(typeof(InputManager), new InputManager());
    }

    public void Dispose()
    {
        // Objects are destroyed while the facade and the Lua state behind their tables still
        // exist.
        Scenes.DestroyAll();
        Facade.End();
        lua.Dispose();
    }

    [Fact]
    public void Drags_rotate_only_the_selected_character_of_a_preview_and_zooming_changes_the_field_of_view()
    {
        var show = new GameObject("show").AddComponent<DisplayController>();
        var (first, second) = (new GameObject("first").Transform, new GameObject("second").Transform);
        show.AddAvatarTransform(Describe(1, first));
        // Index 1 is given twice. The later drag turns the first figure and leaves this one at 0,
        // so the earlier entry wins.
        show.AddAvatarTransform(Describe(1, second));
        show.AddAvatarTransform(Describe(2, second));
        // No figure has index 7; selecting it must not prevent the next selection.
        show.SetAvatarIndex(7);
        show.SetAvatarIndex(1);
        eye.FieldOfView = 99;

        var input = Facade.GetManager<InputManager>()!;
        input.InGameAvaterDrag(10, 0);
        input.InGameCameraZoom(20);
        // A drag of 10 turns the figure by -6 degrees, read back as 354. Zooming by 20 leaves the
        // field of view at 99, while -20 lowers it to 97.
        Assert.Equal((354, 0, 99), (first.EulerAngles.Y, second.EulerAngles.Y, eye.FieldOfView));
        input.InGameCameraZoom(-20);
        Assert.Equal(97, eye.FieldOfView);

        show.Enabled = false;
        input.InGameAvaterDrag(10, 0);
        // A second turn would give 348, which lies outside the tolerance of 3.
        Assert.Equal(354, first.EulerAngles.Y, 3f);
    }

    [Fact]
    public void A_camera_rig_handles_only_shake_messages_whose_animation_clip_it_has()
    {
        var rig = new GameObject("rig");
        var player = rig.AddComponent<ClipPlayer>();
        player.AddClip(new AnimationClip(1, [], []), "ride");
        var helper = rig.AddComponent<ShakeHelper>();
        Assert.True(Tell("ride").handled);
        Assert.True(player.IsPlaying);
        Assert.False(Tell("quake").handled);

        // Returns the message it sent, so that the caller can read the handled flag set on it.
        Message Tell(string clip)
        {
            var message = new Message("CAMERA_SHAKE", clip);
            helper.OnMessage(message);
            return message;
        }
    }

    private LuaTable Describe(int index, Transform figure)
    {
        var table = lua.Globals.AddTable("figure");
        table.Set("index", index);
        table.Set("transform", figure);
        return table;
    }
}
