/*
 * Instantiates the launcher prefab under the UI manager's root canvas, and opens message boxes
 * that report through request objects. A caller gets the request back at once, while the box is
 * still open, and has to check it later for the click.
 */
using Engine.Assets;
using KX.Core;

namespace KX.Manager;

/// <summary>Opens the launcher screen and its message boxes.</summary>
public class InitSceneUIManager : View
{
    private const string Template = "InitScene/Prefabs/InitUI";

    /// <summary>
    /// Holds only the latest screen, so call CloseUI before opening another.
    /// </summary>
    private GameObject? initUI;

    public InitUIView OpenUI()
    {
        var template = AssetStore.LoadBuiltIn<GameObject>(Template) ?? throw new FileNotFoundException($"The game lacks its file {Template}. Install it anew.");
        var manager = Facade.GetManager<UIManager>();
        initUI = GameObject.Instantiate(template, manager.uiRootCanvas.Transform);
        var view = initUI.GetOrAddComponent<InitUIView>();
        view.OnCreate();
        StartRoutine(manager.DelayDestroyLogo());
        return view;
    }

    public void CloseUI() => EngineObject.Destroy(initUI);

    /// <summary>Shows a message box with one button. A click on it sets <see cref="MessageBoxRequest.isRightButtonClicked"/>.</summary>
    public MessageBoxRequest WaitMessageBox(string title, string content, string button)
    {
        var request = new MessageBoxRequest();
        MessageBox.Open(request.CreateInfo(title, content, button, box =>
        {
            request.isRightButtonClicked = true;
            Close(box);
        }));
        return request;
    }

    /// <summary>
    /// Passes only Close as the callback, so unlike the one-button form, this method itself records
    /// no click on the request.
    /// </summary>
    public MessageBoxRequest WaitMessageBox(string title, string content, string left, string right)
    {
        var request = new MessageBoxRequest();
        MessageBox.Open(request.CreateInfo(title, content, left, right, Close));
        return request;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        // The screen is a child of the root canvas, not of this object, so it is destroyed
        // explicitly.
        CloseUI();
    }

    private static void Close(UIView box) => EngineObject.Destroy(box.GameObject);
}
