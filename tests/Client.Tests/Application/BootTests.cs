/*
 * Takes the client from its launcher to the login scene and checks the launcher's panels, its
 * message boxes and the hardware check. The boot tests add a GlobalGenerator and let it build the
 * game, while the launcher tests create the manager object and UIManager themselves. A test that
 * starts a game calls packed.Use first, directly or through CreateLauncher, and can pass
 * replacements for single script files. It then triggers something, runs frames through RunUntil
 * or GameLoop.RunFrame, and looks up the resulting scene objects by their paths.
 */
using System.Diagnostics;
using System.IO.Compression;
using Engine.Graphics;
using Engine.Input;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using KX;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.SceneEntry;

namespace Client.Tests.Applications;

/// <summary>
/// Tests of one collection do not run in parallel. These need that, because they change packaged
/// files and static state such as the screen size and the current scenes.
/// </summary>
[Collection(typeof(PackedGames))]
public sealed class BootTests(PackedGame packed) : IDisposable
{
    /// <summary>
    /// The boot has to create the manager object itself, so none is prepared. Tests that skip the
    /// boot add it under StartUp.gameMgrName.
    /// </summary>
    private readonly TemporaryGame game = new(hasManagerObject: false);

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_boot_sequence_reaches_the_login_scene()
    {
        packed.Use();
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.True(TemporaryGame.RunUntil(() => Scenes.Get("login") is { IsLoaded: true }));
        Assert.True(TemporaryGame.RunUntil(PackedGame.IsSceneReady));
        // TemporaryGame created this scene for the launcher, and a finished boot must have left
        // it.
        Assert.Null(Scenes.Get("Init"));
    }

    [Fact]
    public void The_launcher_shows_a_script_error_and_offers_to_unpack_the_scripts_again()
    {
        packed.Use(("main.lua", "function main() nothing.here() end"));
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.True(TemporaryGame.RunUntil(() => Shown().Contains("main.lua:1: ")));
        // A failed boot stays in the launcher's scene, where the player can still read the message
        // and choose a button.
        Assert.NotNull(Scenes.Get("Init"));
        var box = GameObject.Find("UICanvas/MessageBox")!.GetComponent<MessageBox>()!;
        // Runs the action of the right button directly instead of clicking it. The folder must be
        // gone when the action returns, as no frame runs before the check.
        box.msgBoxInfo.btnRAction!(box);
        Assert.False(Directory.Exists(LuaConst.luaScriptDir));

        // Until the launcher is open the label cannot be found. The empty text then keeps RunUntil
        // waiting instead of ending the test with an exception.
        static string Shown() => GameObject.Find("UICanvas/InitUI/ImportentMessage")?.GetComponent<Label>()?.Text ?? "";
    }

    [Fact]
    public void A_panel_with_a_damaged_script_opens_a_message_box()
    {
        // Here the faulty call is at the top level of the file, so it already fails while the
        // panel's script is being loaded.
        packed.Use(("ui/login_panel.lua", "nothing.here()"));
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.True(TemporaryGame.RunUntil(static () => GameObject.Find("UICanvas/Common/MessageBox")));
    }

    [Fact]
    public void The_video_tab_of_the_launcher_plays_its_video_in_the_right_proportions()
    {
        packed.Use();
        // Managers are components of this object, so it has to exist before game.Add puts
        // UIManager into the game.
        GameObject.KeepAcrossScenes(new GameObject(StartUp.gameMgrName));
        game.Add<UIManager>();
        var launcher = new GameObject("launcher").AddComponent<InitSceneUIManager>().OpenUI().Transform;
        var screen = launcher.Find("PanelGroup/VideoPanel/DisPlayImage")!.GetComponent<RawImage>()!;
        Assert.False(screen.GameObject.ActiveInHierarchy);
        launcher.Find("TabGroup/VideoTab")!.GetComponent<UITab>()!.isOn = true;
        // A still image is shown until the video is loaded.
        Assert.True(screen.GameObject.ActiveInHierarchy && screen.Texture);
        // The still image and the video share one RawImage, so the size of its texture tells when
        // the video has replaced the image.
        Assert.True(TemporaryGame.RunUntil(() => (screen.Texture!.Width, screen.Texture.Height) == (640, 360)));
        // The video keeps its aspect ratio in a window of any shape.
        GraphicsDevice.SetScreenSize(300, 900);
        for (int i = 0; i < 3; i++) GameLoop.RunFrame(0.02);
        // The window's ratio is 300 / 900 = 0.33 and the video's 640 / 360 = 1.78. An image that
        // filled the window would show 0.33 / 1.78 = 0.19 of the video's width, and the range
        // leaves room for the layout.
        Assert.InRange(screen.UvRect.Width, 0.1f, 0.2f);
        GraphicsDevice.SetScreenSize(Screen.Width, Screen.Height);
        launcher.Find("TabGroup/ImageTab")!.GetComponent<UITab>()!.isOn = true;
        Assert.False(screen.GameObject.ActiveInHierarchy);
    }

    [Fact]
    public void The_launcher_shows_its_images_when_the_video_is_missing_or_damaged()
    {
        packed.Use();
        string film = Path.Combine(Folders.Packaged, "videos", "valley.webp");
        // The film belongs to the packaged game that other tests use too. Its bytes are kept here
        // and written back in the finally block, even if a check fails.
        byte[] whole = File.ReadAllBytes(film), damaged = [.. whole];
        // Within the data of the first frame.
        damaged.AsSpan(300, 2000).Clear();
        GameObject.KeepAcrossScenes(new GameObject(StartUp.gameMgrName));
        game.Add<UIManager>();
        try
        {
            // The three rounds are a missing file, a file that is no video, and a video whose
            // first 300 bytes are intact, so that its damage appears only after its start was
            // read.
            foreach (byte[]? content in (byte[]?[])[null, [.. "No film."u8], damaged])
            {
                File.Delete(film);
                if (content is not null) File.WriteAllBytes(film, content);
                var launcher = new GameObject("launcher").AddComponent<InitSceneUIManager>().OpenUI().Transform;
                launcher.Find("TabGroup/VideoTab")!.GetComponent<UITab>()!.isOn = true;
                // The launcher hides its tabs when it gives up on the video, which makes them the
                // signal to wait for.
                Assert.True(TemporaryGame.RunUntil(() => !launcher.Find("TabGroup")!.GameObject.ActiveSelf));
                Assert.Equal((true, false), (launcher.Find("PanelGroup/ImagePanel")!.GameObject.ActiveSelf, launcher.Find("PanelGroup/VideoPanel")!.GameObject.ActiveSelf));
            }
        }
        finally
        {
            File.WriteAllBytes(film, whole);
        }
    }

    [Fact]
    public void A_click_answers_only_the_top_message_box()
    {
        var asker = CreateLauncher();
        var below = asker.WaitMessageBox("title", "stay?", "no", "yes");
        // A single button text belongs to the right button, so this box is answered with RButton
        // although the box below has two buttons.
        var above = asker.WaitMessageBox("title", "sure?", "yes");
        Press("RButton");
        Assert.True(above.isDone && above.isRightButtonClicked);
        // A click that also reached the lower box would have set its isDone.
        Assert.False(below.isDone);
        Press("LButton");
        Assert.Equal((true, true, false), (below.isDone, below.isLeftButtonClicked, below.isRightButtonClicked));

        // Clicks the middle of a button with the mouse, like a player.
        static void Press(string button)
        {
            // Lets a new box get its layout before its corners are measured, and gives an answered
            // box a frame to leave the canvas.
            GameLoop.RunFrame(0.02);
            Span<Vector3> corners = stackalloc Vector3[4];
            var canvas = GameObject.Find("UICanvas")!.Transform;
            // The last child is drawn on top. For the second press this must be the lower box, so
            // the first one may no longer be in the canvas.
            var place = (RectTransform)canvas.GetChild(canvas.ChildCount - 1).Find($"Panel/Grid/{button}")!;
            place.GetWorldCorners(corners);
            // Corners 0 and 2 lie diagonally opposite, so their mean is the middle of the button.
            var middle = AppFacade.uiManager.uiCamera!.WorldToScreenPoint((corners[0] + corners[2]) / 2);
            PressAt(new Vector2(middle.X, middle.Y));
        }
    }

    [Fact]
    public void Shortly_after_the_right_hand_button_of_a_message_box_was_pressed_another_box_is_answered_the_same_way_automatically()
    {
        CreateLauncher();
        int waited = 0;
        void Ask() => InitSceneEntry.ShowMessageBox("title", "wait?", "end", () => { }, "wait", () => waited++);
        Ask();
        GameLoop.RunFrame(0.02);
        // A click beside the box has no effect, and Return still presses its button.
        PressAt(Vector2.One);
        Assert.True(TemporaryGame.RunUntil(static () => EventSystem.Current!.Selected));
        InputFeed.Press(Key.Return);
        GameLoop.RunFrame(0.02);
        InputFeed.Release(Key.Return);
        // No frame follows, so a count of 2 shows that the second box is answered within this
        // call.
        Ask();
        Assert.Equal(2, waited);
    }

    /// <summary>
    /// Memory must exceed its minimum, so exactly 3072 is refused and 3073 passes, while a version
    /// equal to the minimum is enough. A memory of 0 and a version of NaN count as unknown and
    /// pass. The shift by 20 turns megabytes into bytes; the minimum stays in megabytes.
    /// </summary>
    [Theory]
    [InlineData(3072, 6, false)]
    [InlineData(3073, 6, true)]
    [InlineData(3073, 5.9f, false)]
    [InlineData(0, float.NaN, true)]
    public void Devices_below_the_hardware_requirements_are_refused_unless_their_values_are_unknown(long megabytes, float version, bool passes) =>
        Assert.Equal(passes, DeviceCheck.Passes(megabytes << 20, version, minMemory: 3072, minVersion: 6));

    /// <summary>
    /// Press and release get a frame each, so that the event system sees the button go down and up
    /// again.
    /// </summary>
    private static void PressAt(Vector2 point)
    {
        InputFeed.PressMouse(MouseButton.Left, point);
        GameLoop.RunFrame(0.02);
        InputFeed.ReleaseMouse(MouseButton.Left);
        GameLoop.RunFrame(0.02);
    }

    /// <summary>
    /// Returns the launcher without opening its panels, as the message boxes only need UIManager
    /// and its canvas.
    /// </summary>
    private InitSceneUIManager CreateLauncher()
    {
        packed.Use();
        GraphicsDevice.SetScreenSize(Screen.Width, Screen.Height);
        GameObject.KeepAcrossScenes(new GameObject(StartUp.gameMgrName));
        game.Add<UIManager>();
        return new GameObject("asker").AddComponent<InitSceneUIManager>();
    }
}
