/*
 * Creates the launcher screen from a built-in template, and turns message boxes into requests that
 * a routine can wait for. The boot adds this component and calls OpenUI before the updaters
 * receive it. WaitMessageBox returns at once with an unanswered request; a click runs Answer,
 * which records the button, resumes the request and destroys the box. The screen is destroyed
 * along with this component.
 */
using Engine.Assets;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Opens the launcher screen, and asks the player on its behalf.</summary>
public class InitSceneUIManager : View
{
    private const string Template = "InitScene/Prefabs/InitUI";

    private GameObject? initUI;

    public InitUIView OpenUI()
    {
        // A missing template ends the boot with this exception, which OnFrame in InitSceneEntry
        // finds and shows to the player.
        var template = AssetStore.LoadBuiltIn<GameObject>(Template) ?? throw new FileNotFoundException($"The game lacks its file {Template}. Install it anew.");
        initUI = PUtil.AddChild(AppFacade.uiManager.uiRootCanvas.Transform, template)!;
        var view = initUI.GetOrAddComponent<InitUIView>();
        view.OnCreate();
        StartRoutine(AppFacade.uiManager.DelayDestroyLogo());
        return view;
    }

    public void CloseUI() => EngineObject.Destroy(initUI);

    /// <summary>Asks with one button, which counts as the right one.</summary>
    public MessageBoxRequest WaitMessageBox(string title, string content, string button)
    {
        var request = new MessageBoxRequest();
        MessageBox.Open(MessageBoxInfo.GetMessageInfo(title, content, button, box => Answer(request, box, isRight: true)));
        return request;
    }

    public MessageBoxRequest WaitMessageBox(string title, string content, string left, string right)
    {
        var request = new MessageBoxRequest();
        MessageBox.Open(MessageBoxInfo.GetMessageInfo(
            title, content,
            left, box => Answer(request, box, isRight: false),
            right, box => Answer(request, box, isRight: true)));
        return request;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        CloseUI();
    }

    private static void Answer(MessageBoxRequest request, UIView box, bool isRight)
    {
        // The flag is set before Resume, so that a routine that goes on finds the answer in the
        // request.
        if (isRight) request.isRightButtonClicked = true;
        else request.isLeftButtonClicked = true;
        request.Resume();
        EngineObject.Destroy(box.GameObject);
    }
}
