/*
 * Builds a dialog from a built-in prefab and fills it from a MessageBoxInfo. Open attaches the
 * prefab to the root canvas and calls SetMessageBoxInfo before OnCreate, so the texts and buttons
 * are set by then. A later SetMessageBoxInfo refills the same box.
 */
using Engine.Assets;
using Engine.UI;
using Engine.UI.Controls;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Tells the player something, and asks with up to two buttons.</summary>
[Exposed]
public class MessageBox : UIView
{
    private const string Template = "InitScene/Prefabs/MessageBox";

    [Exposed] public MessageBoxInfo msgBoxInfo { get; set; } = new();

    /// <summary>Opens a box over everything, without the panels of the interface.</summary>
    public static MessageBox Open(MessageBoxInfo info)
    {
        var template = AssetStore.LoadBuiltIn<GameObject>(Template) ?? throw new FileNotFoundException($"The game lacks its file {Template}. Install it anew.");
        var box = PUtil.AddChild(AppFacade.uiManager.uiRootCanvas.Transform, template)!.GetOrAddComponent<MessageBox>();
        box.SetMessageBoxInfo(info);
        box.OnCreate();
        return box;
    }

    [Exposed]
    public void SetMessageBoxInfo(MessageBoxInfo info)
    {
        msgBoxInfo = info;
        Find<Label>("Panel/Title/TitleBG/TitleLabel").Text = info.title;
        Find<Label>("Panel/ContentLabel").Text = info.content;
        // The lambda reads msgBoxInfo at the click, so an action replaced there later takes
        // effect, whereas texts and visibility change only with another call. A null action makes
        // the click do nothing.
        SetButton("Panel/Grid/LButton", "LLabel", info.btnLActive, info.btnLText, () => msgBoxInfo.btnLAction?.Invoke(this));
        SetButton("Panel/Grid/RButton", "RLabel", info.btnRActive, info.btnRText, () => msgBoxInfo.btnRAction?.Invoke(this));
    }

    private void SetButton(string path, string label, bool active, string? text, Action action)
    {
        var button = Find<UIButton>(path);
        button.GameObject.SetActive(active);
        button.actionClick = action;
        Find<Label>($"{path}/{label}").Text = text ?? "";
    }

    /// <summary>
    /// A missing child and a missing component both end in this exception, so callers never get
    /// null.
    /// </summary>
    private T Find<T>(string path) where T : Component =>
        Transform.Find(path)?.GetComponent<T>() ?? throw new MissingMemberException($"{Template} has no {typeof(T).Name} at {path}.");
}
