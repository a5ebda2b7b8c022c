using KX.Const;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

// How panels are opened. Normal ones lie on a stack; fixed ones, such as the figures of the hero, lie outside of it.
public partial class UIManager
{
    private const string MessageBoxName = "MessageBox";

    /// <summary>Several fixed panels of this name may be open at once.</summary>
    private const string SPECIAL_NAME = "message_box";

    private readonly List<UIView> normalPanelList = [];
    private readonly Dictionary<string, UIView> name2NormalPanel = [];
    private readonly List<UIView> fixedPanelList = [];
    private readonly Dictionary<string, UIView> name2FixedPanel = [];

    /// <summary>From a panel to the one that it hid when it was opened, and back.</summary>
    private readonly Dictionary<UIView, UIView> normalPanel2HidePanel = [];
    private readonly Dictionary<UIView, UIView> hidePanel2normalPanel = [];

    private readonly Queue<UIInfo> task_ui_queue = [];

    /// <summary>Panels that are put aside rather than destroyed, and their copies.</summary>
    private readonly List<string> needNoCloseList = [];
    private readonly Dictionary<string, Transform> openedPanelDic = [];

    private UIView? Top => normalPanelList.Count > 0 ? normalPanelList[^1].OrNull() : null;

    // ---- What scripts do -------------------------------------------------------------------------------------

    /// <summary>Opens a panel, now or in one of the next frames.</summary>
    /// <param name="openType">What becomes of the panel on top: see the constants UI_OPEN_….</param>
    /// <param name="loadType">UI_LOAD_SYNC opens it within the call.</param>
    [Exposed]
    public void OpenUIPanel(string name, int openType, int loadType, string layer)
    {
        if (Facade.GetManager<ResourcesManager>().CheckDownloadEx(name, GameConst.ASSET_TYPE_UI))
            facade.SendMessageCommand("DOWNLOAD_EX_CALLBACK", () => OpenUIPanel(name, openType, loadType, layer));
        else if (openType == GameConst.UI_OPEN_FIXED)
            OpenFixedPanel(name, loadType, layer);
        else if (openedPanelDic.TryGetValue(name, out var kept) && kept)
            OpenKeptPanel(kept.GetComponent<UIView>()!, openType, layer);
        else
            OpenNormalPanel(name, openType, loadType, layer);
    }

    /// <summary>Names panels that are opened so often that closing only puts them aside.</summary>
    [Exposed]
    public void InitNoClosedList(LuaTable? names)
    {
        for (int i = 1; i <= (names?.Length ?? 0); i++) needNoCloseList.Add(names!.Get(i, ""));
    }

    [Exposed] public UIView? GetNormalListLast() => Top;

    /// <summary>The stack of normal panels, the lowest first.</summary>
    [Exposed] public List<UIView> GetNormalList() => normalPanelList;

    // ---- Normal panels ---------------------------------------------------------------------------------------

    private void OpenNormalPanel(string name, int openType, int loadType, string layer)
    {
        if (!CanOpenNormalPanel(name)) return;
        var existing = name2NormalPanel.GetValueOrDefault(name).OrNull();
        RemoveNormalListPanel(existing);
        MakeWay(openType, existing);
        if (existing is null)
        {
            OpenPanel(name, OpenNormalPanel_AfterOpen, openType, loadType, layer);
            return;
        }

        AddNormalPanel(existing, openType);
        existing.OnShow();
    }

    private bool CanOpenNormalPanel(string name)
    {
        if (!name2FixedPanel.ContainsKey(name)) return !(Top.OrNull() is { } top && top.Name == name && name2NormalPanel.ContainsKey(name));
        GameLog.LogError($"fixedList contain this panel {name}");
        return false;
    }

    /// <summary>Closes or hides the panel on top, as the new one wants it.</summary>
    private void MakeWay(int openType, UIView? opened)
    {
        if (openType is not (GameConst.UI_OPEN_DESTROY or GameConst.UI_OPEN_HIDE) || Top is not { } top) return;
        if (normalPanel2HidePanel.TryGetValue(top, out var hidden))
        {
            ResetPanelRelation(top);
            if (hidden != opened) CloseUIPanel(hidden, false);
        }

        if (openType == GameConst.UI_OPEN_DESTROY) CloseUIPanel(top, false);
        else top.HideUI(false);
    }

    private void OpenNormalPanel_AfterOpen(UIView view, int openType, string layer)
    {
        AddNormalPanel(view, openType);
        Begin(view);
    }

    private void AddNormalPanel(UIView view, int openType)
    {
        if (openType == GameConst.UI_OPEN_HIDE) SetPanelRelation(view, Top);
        normalPanelList.Add(view);
        name2NormalPanel[view.Name] = view;
        view.Transform.SiblingIndex = name2NormalPanel.Count;
    }

    /// <summary>Takes a panel out of the stack that is about to go on top.</summary>
    private void RemoveNormalListPanel(UIView? panel)
    {
        if (!panel) return;
        if (normalPanel2HidePanel.TryGetValue(panel, out var hidden))
        {
            ResetPanelRelation(panel);
            CloseUIPanel(hidden, false);
        }
        else if (hidePanel2normalPanel.TryGetValue(panel, out var above))
        {
            ResetPanelRelation(above);
        }

        normalPanelList.Remove(panel);
    }

    /// <summary>A panel that was put aside comes back. One that is still open only comes to the top.</summary>
    private void OpenKeptPanel(UIView view, int openType, string layer)
    {
        if (normalPanelList.Contains(view))
        {
            if (view == Top) return;
            RemoveNormalListPanel(view);
            AddNormalPanel(view, openType);
            view.OnShow();
            return;
        }

        view.Transform.LocalPosition = Vector3.Zero;
        view.GameObject.SetActive(true);
        OpenNormalPanel_AfterOpen(view, openType, layer);
    }

    // ---- Who hid whom ----------------------------------------------------------------------------------------

    private void SetPanelRelation(UIView? normalPanel, UIView? hidePanel)
    {
        if (!normalPanel || !hidePanel) return;
        ResetPanelRelation(normalPanel);
        ResetPanelRelation(hidePanel);
        normalPanel2HidePanel[normalPanel] = hidePanel;
        hidePanel2normalPanel[hidePanel] = normalPanel;
    }

    private void ResetPanelRelation(UIView view)
    {
        if (normalPanel2HidePanel.Remove(view, out var hidden)) hidePanel2normalPanel.Remove(hidden);
        if (hidePanel2normalPanel.Remove(view, out var above)) normalPanel2HidePanel.Remove(above);
    }

    // ---- Fixed panels ----------------------------------------------------------------------------------------

    private void OpenFixedPanel(string name, int loadType, string layer)
    {
        if (CanOpenFixedPanel(name)) OpenPanel(name, OpenFixedPanel_AfterOpen, GameConst.UI_OPEN_FIXED, loadType, layer);
    }

    private bool CanOpenFixedPanel(string name)
    {
        if (!name2NormalPanel.ContainsKey(name)) return !name2FixedPanel.ContainsKey(name);
        GameLog.LogError($"normalList contain this panel {name}");
        return false;
    }

    private void OpenFixedPanel_AfterOpen(UIView view, int openType, string layer)
    {
        if (!MayRepeat(view.Name) && !name2FixedPanel.TryAdd(view.Name, view))
        {
            // It was asked for twice before it was there.
            Destroy(view.GameObject);
            return;
        }

        fixedPanelList.Add(view);
        Begin(view);
    }

    private static bool MayRepeat(string name) => name is SPECIAL_NAME or MessageBoxName;

    private static void Begin(UIView view)
    {
        view.OnCreate();
        view.OnShow();
    }

    // ---- The queue -------------------------------------------------------------------------------------------

    private void OpenPanel(string name, ActionAfterOpenPanel? actionAfterOpen, int openType, int loadType, string layer, Action? failed = null)
    {
        InitParentPrefab();
        if (loadType != GameConst.UI_LOAD_SYNC)
        {
            task_ui_queue.Enqueue(new UIInfo(name, actionAfterOpen, openType, layer, failed));
            return;
        }

        var instance = Instantiate(Facade.GetManager<ResourcesManager>().handler.GetPanelBundleName(name), true, true);
        // A fixed panel is made anew each time, so a kept one would wait for ever.
        if (instance && openType != GameConst.UI_OPEN_FIXED && needNoCloseList.Contains(name)) openedPanelDic[name] = instance.Transform;
        InstantiatePanel(instance, new UIInfo(name, actionAfterOpen, openType, layer, failed));
    }

    /// <summary>Begins one panel a frame, so that opening several does not make the game stutter.</summary>
    private void OpenQueuedPanels()
    {
        if (task_ui_queue.TryDequeue(out var next)) StartRoutine(OpenPanelIns(next));
    }
}
