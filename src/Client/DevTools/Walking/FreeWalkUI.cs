using Engine.Input;
using Engine.UI;
using Engine.UI.Controls;
using KX.Core;
using KX.Entites;
using KX.Manager;

namespace KX.DevTools;

/// <summary>
/// The overlay for exploring a scene. It displays the position of the hero and the angles and distance of the camera, and has buttons for the
/// view and the game's interface. P hides and shows them.
/// </summary>
public sealed class FreeWalkUI : View
{
    private const string ResetCamera = "luaMessage:send(MessageName.RESET_CAMERA, {immediate = true, defaultDis = false})";
    private const string OpenHud = "kx.ui:open(UIConst.UI_ID_HUD_HORIZ, UIConst.UI_OPEN_FIXED)";
    private const string OpenMainUI = "kx.ui.hud_horiz:initHorizUI()";

    /// <summary>Lua code that closes the game's interface, except for the joystick and the touch area, which are needed to walk.</summary>
    private static readonly string closeMainUI = string.Join('\n', ((string[])
    [
        "NOTICE", "HUD_ROLE_INFO", "HUD_MAP", "HORIZ_MENU", "HORIZ_CHAT", "HORIZ_SKILL", "HORIZ_TARGET_INFO",
    ]).Select(static panel => $"kx.ui:close(UIConst.UI_ID_{panel}, true)"));

    private GameObject functionArea = null!;
    private Label cameraText = null!;
    private bool showMainUI;

    protected override void OnFirstFrame()
    {
        functionArea = Transform.Find("FunctionArea")!.GameObject;
        cameraText = Transform.Find("cameraData/cameraText")!.GetComponent<Label>()!;
        Transform.Find("FunctionArea/ResetViewButton")!.GetComponent<UIButton>()!.actionClick = static () => Run(ResetCamera);
        Transform.Find("FunctionArea/HideUIButton")!.GetComponent<UIButton>()!.actionClick = onClickMainUI;
        Run(OpenHud);
    }

    protected override void OnFrame()
    {
        if (EntityMainPlayer.p.OrNull()?.cameraView.OrNull() is { } camera)
        {
            var angles = camera.Transform.EulerAngles;
            float distance = Vector3.Distance(camera.Transform.Position, camera.Target.lookAtTransform.OrNull()?.Position ?? camera.Transform.Position);
            cameraText.Text = $"Here:\n{DiagnosticValues.HeroPosition()}\n\nCameraData:\nx: {angles.X:0.00}\ny: {angles.Y:0.00}\nz: {angles.Z:0.00}\ndist: {distance:0.00}";
        }

        if (!FreeWalkSceneEntity.AcceptsKeys || !Keyboard.WasPressed(Key.P)) return;
        functionArea.SetActive(!functionArea.ActiveSelf);
        cameraText.Transform.Parent!.GameObject.SetActive(functionArea.ActiveSelf);
    }

    private void onClickMainUI()
    {
        showMainUI = !showMainUI;
        Run(showMainUI ? OpenMainUI : closeMainUI);
    }

    private static void Run(string chunk) => Facade.GetManager<LuaManager>().DoString(chunk);
}
