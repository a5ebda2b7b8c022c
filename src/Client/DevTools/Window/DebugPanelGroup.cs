using Engine.Gui;
using KX.Utility;

namespace KX.DevTools;

/// <summary>A group of panels with a row of tabs.</summary>
public class DebugPanelGroup : DebugPanel
{
    private const float TabHeight = 30;

    private readonly List<DebugPanel> members = [];
    private int selectIndex;
    private string[]? names;

    public IReadOnlyList<DebugPanel> panels => members;

    public DebugPanel? selectPanel => selectIndex < members.Count ? members[selectIndex] : null;

    public string[] toolbarNames => names ??= CalcToolbarNames();

    // ---- The tree --------------------------------------------------------------------------------------------

    /// <summary>Adds a panel at a path like "Profiler/Memory/Mesh". Logs an error and adds nothing if a group in the path doesn't exist.</summary>
    public void AddPanel(string path, DebugPanel panel)
    {
        int end = path.LastIndexOf('/');
        if (GetPanel(end < 0 ? "" : path[..end]) is not DebugPanelGroup group)
        {
            GameLog.LogError($"add panel {path} failed!");
            return;
        }

        panel.panelName = path[(end + 1)..];
        group.members.Add(panel);
        group.names = null;
    }

    public DebugPanel? GetPanelByName(string name) => members.Find(panel => panel.panelName == name);

    /// <summary>Returns the panel at a path relative to this group, or null. An empty path returns the group itself.</summary>
    public DebugPanel? GetPanel(string? path)
    {
        if (string.IsNullOrEmpty(path)) return this;
        DebugPanel? found = this;
        foreach (string name in path.Split('/')) found = (found as DebugPanelGroup)?.GetPanelByName(name);
        return found;
    }

    // ---- Events ----------------------------------------------------------------------------------------------

    public override void OnEnable() => members.ForEach(static panel => panel.OnEnable());

    public override void OnDisable() => members.ForEach(static panel => panel.OnDisable());

    public override void OnEnter() => selectPanel?.OnEnter();

    public override void OnLeave() => selectPanel?.OnLeave();

    public override void OnGUI()
    {
        int index = Immediate.Toolbar(selectIndex, toolbarNames, height: TabHeight);
        if (index != selectIndex) OnToolbarIndex(index);
        selectPanel?.OnGUI();
    }

    protected virtual string[] CalcToolbarNames() => [.. members.Select(static panel => $"<b>{panel.panelName}</b>")];

    protected virtual void OnToolbarIndex(int index)
    {
        OnLeave();
        selectIndex = index;
        OnEnter();
    }
}

/// <summary>The group that contains all panels of the developers' window. Its last tab minimizes the window.</summary>
public sealed class DebugPanelRoot : DebugPanelGroup
{
    protected override string[] CalcToolbarNames() => [.. base.CalcToolbarNames(), "<b>Close</b>"];

    protected override void OnToolbarIndex(int index)
    {
        if (index == panels.Count) DebugTool.instance.minimize = true;
        else base.OnToolbarIndex(index);
    }
}
