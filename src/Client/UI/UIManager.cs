using Engine.Input;
using KX.Command;
using KX.Const;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>The facade of the interface for scripts and other modules: canvases, panels, and images.</summary>
/// <remarks>The classes in the folders beside this file implement most of it.</remarks>
[Exposed]
public partial class UIManager : View, IUserInterface
{
    private const string TAG = "UIManager";

    private static readonly string[] msgList =
    [
        "CHANGE_ORIENTATION_TO_AUTOROTATION", "CHANGE_ORIENTATION_TO_PORTRAIT", "IN_LOADING_PANEL", "OUT_LOADING_PANEL",
        "ENTER_BLEED_MODE", "EXIT_BLEED_MODE",
    ];

    /// <summary>The names of the messages that are forwarded to the scripts.</summary>
    private readonly HashSet<string> uiMsgList = [];

    private readonly PanelStack panels = new();
    private readonly PanelDepths depths = new();
    private readonly InterfaceLayers layers = new();
    private readonly PanelLoader loader;
    private readonly InterfacePool interfacePool;

    public UIManager()
    {
        interfacePool = new InterfacePool(this);
        loader = new PanelLoader(layers, interfacePool);
    }

    [Exposed] public override string[] messages => msgList;

    /// <summary>Updates and returns <see cref="World2UI"/>, the matrix from world positions to the interface.</summary>
    internal Matrix4x4 UpdateWorldToInterface()
    {
        worldCanvas.Update(worldCamera, uiCamera, uiRootCanvas);
        return worldCanvas.WorldToInterface;
    }

    protected override void OnAdded()
    {
        base.OnAdded();
        GameObject.GetOrAddComponent<WorldAnchors>();
        Markup.Prepare();
    }

    protected override void OnFrame()
    {
        if (screenFit.Update())
            facade.SendMessageCommand("ON_ORIENTATION_CHANGED", Screen.Orientation == ScreenOrientation.LandscapeLeft ? GameConst.ORIENTATION_LEFT : GameConst.ORIENTATION_RIGHT);
        if (loader.OpenNext() is { } opening) StartRoutine(opening);
        if (Keyboard.WasPressed(Key.Escape)) (MessageBox.Foremost.OrNull() ?? panels.Foremost.OrNull())?.OnEscape();
    }

    // ---- Messages --------------------------------------------------------------------------------------------

    /// <summary>Forwards the messages with these names to the scripts, unless a script has sent them. Other views still receive them.</summary>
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
                Turn(ScreenOrientation.AutoRotation);
                break;
            case "CHANGE_ORIENTATION_TO_PORTRAIT":
                Turn(ScreenOrientation.Portrait);
                break;
            case "OUT_LOADING_PANEL":
                Turn(screenFit.Requested);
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
