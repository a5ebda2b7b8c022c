using Engine.Input;
using KX.Command;
using KX.Core;
using Scripting;

namespace KX.Manager;

/// <summary>Owns the interface: its canvases, its panels, and what those show.</summary>
/// <remarks>The scripts open panels by name. Each is a copy of the template of that name, below one of the layers of the screen.</remarks>
[Exposed]
public partial class UIManager : View, IStage
{
    private const string TAG = "UIManager";

    private static readonly string[] msgList =
    [
        "CHANGE_ORIENTATION_TO_AUTOROTATION", "CHANGE_ORIENTATION_TO_PORTRAIT", "IN_LOADING_PANEL", "OUT_LOADING_PANEL",
        "ENTER_BLEED_MODE", "EXIT_BLEED_MODE",
    ];

    /// <summary>What the scripts hear of through the interface.</summary>
    private readonly HashSet<string> uiMsgList = [];

    [Exposed] public override string[] messages => msgList;

    protected override void OnFrame()
    {
        CheckScreenOrientation();
        UpdateWorldUIScale();
        CalculateWorldToUIMatrix();
        OpenQueuedPanels();
        if (Keyboard.WasPressed(Key.Escape)) Escape();
    }

    // ---- Messages --------------------------------------------------------------------------------------------

    /// <summary>Lets the scripts hear of messages beside the views that do.</summary>
    [Exposed]
    public void RegisterUICommand(string[] names)
    {
        uiMsgList.UnionWith(names);
        Controller.instance.RegisterViewCommand(this, names);
    }

    [Exposed]
    public void RemoveUICommand(string[] names)
    {
        string[] known = [.. names.Where(uiMsgList.Remove).Except(msgList)];
        Controller.instance.RemoveViewCommand(this, known);
    }

    [Exposed]
    public override void OnMessage(IMessage message)
    {
        if (uiMsgList.Contains(message.name) && !message.callFromLua) LuaCommand.OnMessage(message);
        switch (message.name)
        {
            case "CHANGE_ORIENTATION_TO_AUTOROTATION" or "IN_LOADING_PANEL":
                SetScreenOrientation(ScreenOrientation.AutoRotation);
                break;
            case "CHANGE_ORIENTATION_TO_PORTRAIT":
                SetScreenOrientation(ScreenOrientation.Portrait);
                break;
            case "OUT_LOADING_PANEL":
                SetScreenOrientation(desiredOrientation);
                break;
            case "ENTER_BLEED_MODE":
                bleedBehavior.Begin((message.body as LuaTable)?.Get("duration", 10f) ?? 10);
                break;
            case "EXIT_BLEED_MODE":
                bleedBehavior.End();
                break;
        }
    }
}
